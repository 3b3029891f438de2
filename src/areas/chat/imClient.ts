import { shallowReactive } from 'vue'
import { APIPATH } from '@/libs/config'
import {
  getToken,
  httpRequest,
  parseAttachments,
  randStr,
  showToast,
  succeeded,
  timeStamp,
  writeLog,
  type ApiReply,
} from '@/libs/core'
import { isConnected } from '@/platform/device'
import { emit, onEvent } from '@/platform/events'
import { openSocket, type Socket } from '@/platform/socket'
import { removeUnsent, storeUnsent, unsentMessages } from './unsentMessages'

/** Kinds of packets, as values of `apcode`. */
const LOGIN = 1
const ENTER = 2
const PRIVATE = 3
const CHANNEL = 4
const HEAD_COUNT = 5
const PUSHED_CHANNEL = 254
const PUSHED_PRIVATE = 255

export interface ImPacket {
  apcode: number
  seqno?: string
  /** Only in replies: 0 means success. */
  code?: number
  /** Content of the packet, mostly as JSON text. */
  msg: string
}

/** A message that the chat server has not acknowledged yet. */
export interface ImMessage {
  msg: Record<string, unknown>
  userid: number
  seqno: string
  /** Id and type of the subject. */
  orefid: number
  oreftype: number
  /** `reftype` is 0 for a private message and 1 for a channel. `refid` is the id of the user or the channel. */
  reftype: number
  refid: number
  stime: number
  /** 1 after the chat server has acknowledged it. */
  cbChat?: number
}

/** State of the connection, and the text of the banner that the chat pages show while it is lost. */
export interface ImStatus {
  isShow: boolean
  msg: string
}

export interface ImHooks {
  status: (status: ImStatus) => void
  error: (event: unknown) => void
}

/** Number of visitors in the room, and the newest one. */
export interface HeadCount {
  nsize: number
  user?: { userid: number; avatar: string }
}

declare module '@/platform/events' {
  interface AppEvents {
    onWebImStat: { msg: HeadCount }
    /** A new message in a channel. */
    pushcsgs: { id?: number; orefid?: number; oreftype?: number; msg?: string }
    /** The chat server has received a message from this phone. */
    onChatSent: ImMessage
  }
}

interface Credentials {
  uri: string
  vkey: string
  /** The user is muted until this time (in seconds). */
  exp: number
  userid: number
  chnid: number
  user: unknown
}

/** Shown on the chat pages while there is no connection. */
const LOST = { isShow: true, msg: '网络检测出现异常,点击重试...' }

/**
 * Maximum time until a message is acknowledged, in seconds. After it the connection counts as dead, even if the phone
 * reports it as open.
 */
export const ACK_TIMEOUT = 15

/** Time until a refused attempt to connect is repeated, in seconds. The service may just have been busy. */
const REFUSED_PAUSE = 30

/** Time without a packet, in seconds, after which the connection may be dead. Networks drop silent ones unnoticed. */
export const SILENCE = 30

/**
 * Maximum delay in seconds before a closed connection is replaced. When the chat server restarts, all phones lose their
 * connections at the same moment, and must not come back together.
 */
const SPREAD = 10

/**
 * Maximum length of a message. The chat server closes the connection for a much longer one, which would then hold back
 * all others, even after a restart of the app.
 */
const LONGEST = 100_000

/**
 * Seconds between now and an earlier time. If the phone's clock has been put back since, that time lies ahead, and is
 * just as far away.
 */
export const secondsSince = (time: number) => Math.abs(timeStamp() - time)

const log = (what: string) => (value: unknown) => writeLog(3, `im ${what}`, value)

/** A signed-in connection to the chat server. Once a newer one has replaced it, its events are ignored. */
class Connection {
  signedIn = false
  /** The app has tried to replace the connection, and no packet has arrived since. */
  isDoubtful = false
  private readonly userid: number
  private readonly mutedUntil: number
  private channel: number

  constructor(private readonly credentials: Credentials) {
    this.userid = credentials.userid
    this.mutedUntil = credentials.exp
    this.channel = credentials.chnid
    imClient.serve(this.userid)
    imClient.socks?.close()
    imClient.socks = null
    const current = (handler: (value: never) => void) => (value?: unknown) => {
      if (imClient.websocket === this) handler(value as never)
    }
    imClient.websocket = this
    imClient.socks = openSocket(credentials.uri, {
      open: current(() => this.onOpen()),
      message: current((data) => this.onMessage(data)),
      error: current((event) => this.onError(event)),
      close: current(() => this.onClose()),
    })
  }

  /** Whether the connection works, as far as the app knows. */
  isWorking = () => this.signedIn && !this.isDoubtful

  seqno(length = 4): string {
    return randStr(length)
  }

  sendPacket(apcode: number, seqno: string, msg: string) {
    imClient.socks?.send(JSON.stringify({ apcode, seqno, ver: 2, msg }))
  }

  private onOpen() {
    const { vkey, user } = this.credentials
    const login = { userid: this.userid, vkey, user }
    this.sendPacket(LOGIN, this.seqno(), JSON.stringify(login))
  }

  private onError(event: unknown) {
    imClient.hooks.status({ isShow: true, msg: '网络检测异常,点击重试...' })
    imClient.hooks.error(event)
  }

  onClose() {
    this.signedIn = false
    imClient.socks = null
    imClient.closedAt = timeStamp()
    imClient.pause = Math.random() * SPREAD
    imClient.hooks.status(LOST)
  }

  /** Drops packets that can't be parsed or handled. */
  private onMessage(data: string) {
    imClient.heardAt = timeStamp()
    try {
      const packet = JSON.parse(data) as ImPacket | null
      if (packet) this.handle({ ...packet, apcode: Number(packet.apcode) })
    } catch (error) {
      writeLog(3, error)
    }
  }

  private handle(packet: ImPacket) {
    if (this.signedIn && this.isDoubtful) this.confirm()
    const accepted = Number(packet.code) === 0
    switch (packet.apcode) {
      case LOGIN:
        return this.answered(accepted)
      case HEAD_COUNT:
        return emit('onWebImStat', packet as unknown as { msg: HeadCount })
      case PUSHED_CHANNEL:
        return emit('pushcsgs', parseAttachments(packet.msg))
      case PUSHED_PRIVATE:
        return emit('onWebImChat', { ostype: 1, nums: 1, msg: packet })
      case PRIVATE:
      case CHANNEL:
        if (accepted) imClient.acknowledge(packet)
        // The chat server refuses all messages before the sign-in. They are sent again after it.
        else if (this.signedIn) imClient.refuse(packet)
    }
  }

  private answered(accepted: boolean) {
    this.signedIn = accepted
    if (!accepted) {
      imClient.hooks.status({ isShow: true, msg: '连接IM参数校验异常,请重启APP重试.' })
      return
    }
    if (this.channel > 0) this.doenter(this.channel)
    this.confirm()
    for (const message of imClient.waiting()) this.transmit(message)
  }

  /** Informs the chat pages that the connection works. */
  private confirm() {
    this.isDoubtful = false
    imClient.hooks.status({ isShow: false, msg: '' })
  }

  private transmit({ msg, userid, seqno, orefid, oreftype, reftype, refid }: ImMessage) {
    const kind = reftype === 0 ? PRIVATE : CHANNEL
    const to = reftype === 0 ? { userid: refid } : { chlid: refid }
    const body = { ...to, fromid: userid, orefid, oreftype, msg: JSON.stringify(msg) }
    this.sendPacket(kind, seqno, JSON.stringify(body))
  }

  /** Enters a channel. Returns false for channel 0 and before the sign-in. */
  doenter(chlid: number): false | void {
    if (!this.signedIn || chlid < 1) return false
    this.channel = chlid
    this.sendPacket(ENTER, this.seqno(), JSON.stringify({ chlid, userid: this.userid }))
  }

  /**
   * Sends a message (its content as JSON text) to a user, or to a channel with `reftype` 1. Keeps it until the chat
   * server has acknowledged it, even if the connection is lost meanwhile.
   */
  dochat(fromid: number, content: string, refid: number, reftype = 0): ImMessage | false {
    const msg = content.trim()
    if (!msg || (reftype === 0 && refid < 1) || (reftype === 1 && this.channel < 0)) {
      showToast('参数错误,发送失败.')
      return false
    }
    if (this.mutedUntil > timeStamp()) {
      showToast('您已被禁言,无法发送信息.')
      return false
    }
    const message = imClient.queue(fromid, msg, refid, reftype)
    if (this.signedIn) this.transmit(message)
    return message
  }
}

async function connect(token: string, chnid: number): Promise<false> {
  const { websocket } = imClient
  try {
    const reply = await httpRequest<ApiReply & { wsinc: Credentials }>(APIPATH.tools_websocks, {
      body: { chnid },
      scramble: true,
    })
    // The user may have signed out meanwhile, and must not be connected again.
    if (token !== getToken()) return false
    if (succeeded(reply)) new Connection(reply.wsinc)
    else if (!imClient.isRefused) showToast(reply?.msg || '网络恍惚了一下,请重新连接...')
    imClient.isRefused = !succeeded(reply)
  } catch (error) {
    writeLog(3, error)
    // The existing connection stays open, because perhaps only this request is broken. A later attempt may have replaced
    // it meanwhile.
    const isCurrent = token === getToken() && imClient.websocket === websocket
    if (isCurrent && !websocket?.isWorking()) imClient.hooks.status(LOST)
  }
  return false
}

/** The app's only client for real-time chat. */
export const imClient = {
  /** The user whose messages are sent, and their sign-in token. */
  userid: 0,
  token: '',
  /** The open socket, and its signed-in connection. */
  socks: null as Socket | null,
  websocket: null as Connection | null,
  /** Subject of new messages. */
  reftype: 0,
  refid: 0,
  /**
   * Messages that are not acknowledged yet, by sequence number. The chats show them, too. Those of other users of the
   * phone wait until their author signs in.
   */
  queues: shallowReactive(new Map(unsentMessages().map((message) => [message.seqno, message]))),
  /** Messages that the chat server refused. They stay here until their text is back in the input field. */
  refused: shallowReactive(new Set<ImMessage>()),
  /** Acknowledged messages that have not been reported to the service yet. */
  sntQueue: [] as ImMessage[],
  hooks: {
    status: log('status'),
    error: log('error'),
  } as ImHooks,
  timer: undefined as ReturnType<typeof setInterval> | undefined,
  /** Time of the last attempt to connect, in seconds. */
  triedAt: 0,
  /** The service refused the last attempt, and the user has seen why. The app repeats it less often. */
  isRefused: false,
  /** Time when the connection was closed, and the delay until it is replaced, in seconds. */
  closedAt: 0,
  pause: 0,
  /** Time of the last packet from the chat server, in seconds. */
  heardAt: timeStamp(),

  /** The connection that is being opened, and its sign-in token. */
  connecting: null as { token: string; done: Promise<false> } | null,

  /**
   * Opens a connection for a signed-in user. Replaces an existing one. The first call also starts the timer that repairs
   * the connection and reports acknowledged messages. `isRepeated` tells that the app repeats an attempt by itself.
   */
  init(chnid = 0, isRepeated = false): Promise<false> {
    const token = getToken()
    if (!token) return Promise.resolve(false)
    imClient.timer ??= setInterval(() => {
      imClient.revive()
      imClient.timerFunc()
    }, 1500)
    Object.assign(imClient, {
      triedAt: timeStamp(),
      isRefused: isRepeated && imClient.isRefused,
    })
    if (imClient.websocket) imClient.websocket.isDoubtful = true
    if (imClient.connecting?.token !== token) {
      const connecting = { token, done: connect(token, chnid) }
      imClient.connecting = connecting
      void connecting.done.then(() => {
        if (imClient.connecting === connecting) imClient.connecting = null
      })
    }
    return imClient.connecting!.done
  },

  /**
   * Sends a message to a user or a channel, like `dochat`. If the app has not connected yet, the message is sent
   * afterwards.
   */
  say(fromid: number, content: string, to: number, kind = 0): ImMessage | false {
    if (content.length > LONGEST) {
      showToast('内容太长,发送失败.')
      return false
    }
    if (imClient.websocket) return imClient.websocket.dochat(fromid, content, to, kind)
    imClient.serve(fromid)
    void imClient.init()
    return imClient.queue(fromid, content, to, kind)
  },

  queue(userid: number, content: string, refid: number, reftype: number): ImMessage {
    const message: ImMessage = {
      msg: JSON.parse(content) as Record<string, unknown>,
      userid,
      seqno: randStr(4),
      orefid: imClient.refid,
      oreftype: imClient.reftype,
      reftype,
      refid,
      stime: timeStamp(),
    }
    imClient.queues.set(message.seqno, message)
    storeUnsent(message)
    return message
  },

  /** Sends and reports only the messages of this user from now on, not those of the previous user of the phone. */
  serve(userid: number) {
    imClient.token = getToken()
    if (userid !== imClient.userid) Object.assign(imClient, { userid, sntQueue: [] })
  },

  /**
   * Whether the connection belongs to the current sign-in. After a new sign-in, the user is unknown until the
   * connection is ready.
   */
  isServing: () => imClient.token === getToken(),

  /** Closes the socket when the network is lost, and informs the chat pages. */
  drop() {
    const { socks, websocket } = imClient
    imClient.connecting = null
    socks?.close()
    if (websocket) websocket.onClose()
    else if (getToken()) imClient.hooks.status(LOST)
  },

  /** Sets the subject of new messages. */
  reset(reftype: number, refid: number) {
    Object.assign(imClient, { reftype, refid })
  },

  /** Whether the connection may have died without a notice. */
  isSilent: () => secondsSince(imClient.heardAt) >= SILENCE,

  /** Replaces a dead connection. On a bad network, the socket may not report that it is dead. */
  revive() {
    const [oldest] = imClient.waiting()
    const isLate = !!oldest && secondsSince(oldest.stime) > ACK_TIMEOUT
    // A user with waiting messages doesn't wait for the end of the pause.
    const isDue = !!oldest || secondsSince(imClient.closedAt) >= imClient.pause
    if (isLate || (isDue && !imClient.websocket?.isWorking())) imClient.replace()
  },

  /** Opens a new connection, unless the last attempt was just now. */
  replace() {
    const pause = imClient.isRefused ? REFUSED_PAUSE : ACK_TIMEOUT
    if (secondsSince(imClient.triedAt) <= pause || !isConnected()) return
    // Don't wait for an earlier request that may never get a response.
    imClient.connecting = null
    void imClient.init(0, true)
  },

  sethooks<Name extends keyof ImHooks>(name: Name, hook: ImHooks[Name]) {
    imClient.hooks[name] = hook
  },

  acknowledge(packet: ImPacket) {
    const message = imClient.queues.get(packet.seqno ?? '')
    if (!message) return
    imClient.sntQueue.push({ ...message, cbChat: 1 })
    imClient.settle(message)
  },

  /** Removes a message that has been delivered, through the chat server or the service. */
  settle(message: ImMessage) {
    if (!imClient.queues.has(message.seqno)) return
    emit('onChatSent', message)
    imClient.dequeue(message)
  },

  /** A refused message must not look as if it had been sent, and must not be sent later. */
  refuse({ seqno = '', msg }: ImPacket) {
    const message = imClient.queues.get(seqno)
    if (!message) return
    imClient.dequeue(message)
    imClient.refused.add(message)
    showToast(msg || '消息未能发出')
  },

  dequeue(message: ImMessage) {
    imClient.queues.delete(message.seqno)
    removeUnsent(message)
  },

  /** The user's messages that are not acknowledged yet, the oldest first. */
  waiting: () => [...imClient.queues.values()].filter(({ userid }) => userid === imClient.userid),

  /** Reports newly acknowledged messages to the service. */
  timerFunc() {
    if (!imClient.sntQueue.length || !imClient.isServing()) return
    const qmsgs = imClient.sntQueue
    imClient.sntQueue = []
    const { reftype, refid } = imClient
    const body = { qmsgs, reftype, refid }
    httpRequest(APIPATH.webim_timer, { body, scramble: true }).catch(log('report'))
  },
}

onEvent('onUserOnline', () => void imClient.init())
onEvent('onUserOffline', () => {
  const { socks } = imClient
  imClient.refused.clear()
  imClient.websocket = null
  imClient.socks = null
  socks?.close()
})
