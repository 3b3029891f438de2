/** Subjects of conversations: `reftype` of a conversation, and `oreftype` of its messages. */
export const CHAT_SUBJECT = {
  /** Private chats about a task, a service or second-hand goods. */
  TASK: 1,
  SERVICE: 2,
  GOODS: 3,
  /** Public chat room of a star. */
  ROOM: 4,
} as const

/** Item id of a conversation that is not about an item. */
export const NO_ITEM = 99999999
