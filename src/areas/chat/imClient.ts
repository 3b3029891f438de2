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

/** The kinds of packets on the wire. */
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
  /** Of replies: 0 is success. */
  code?: number
  /** The kind's own body, mostly as JSON text. */
  msg: string
}

/** A message on its way: kept until the chat server has acknowledged it. */
export interface ImMessage {
  msg: Record<string, unknown>
  userid: number
  seqno: string
  /** What the message is about. */
  orefid: number
  oreftype: number
  /** 0 private, 1 to a channel, and to whom or where. */
  reftype: number
  refid: number
  stime: number
  /** 1 once it was acknowledged. */
  cbChat?: number
}

/** The connection's state as the chat pages show it. */
export interface ImStatus {
  isShow: boolean
  msg: string
}

export interface ImHooks {
  status: (status: ImStatus) => void
  error: (event: unknown) => void
}

/** How many are in the room, and who came last. */
export interface HeadCount {
  nsize: number
  user?: { userid: number; avatar: string }
}

declare module '@/platform/events' {
  interface AppEvents {
    onWebImStat: { msg: HeadCount }
    /** Something was said in a channel. */
    pushcsgs: { id?: number; orefid?: number; oreftype?: number; msg?: string }
    /** The chat server has got a message of this phone. */
    onChatSent: ImMessage
  }
}

interface Credentials {
  uri: string
  vkey: string
  /** Until then (in seconds) the user is muted. */
  exp: number | string
  userid: number | string
  chnid: number | string
  user: unknown
}

/** What the chat pages tell while there is no connection. */
const LOST = { isShow: true, msg: '网络检测出现异常,点击重试...' }

/** How many seconds a message waits for its answer: then its connection is dead, whatever the phone says. */
export const ACK_TIMEOUT = 15

const whole = (value: unknown) => Number.parseInt(String(value ?? ''), 10) || 0
const log = (what: string) => (value: unknown) => writeLog(3, `im ${what}`, value)

/** One sign-in to the chat server. A connection that a newer one has replaced changes nothing. */
class Connection {
  signedIn = false
  private readonly userid: number
  private readonly mutedUntil: number
  private channel: number

  constructor(private readonly credentials: Credentials) {
    this.userid = whole(credentials.userid)
    this.mutedUntil = whole(credentials.exp)
    this.channel = whole(credentials.chnid)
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
    imClient.hooks.status(LOST)
  }

  /** A packet that cannot be read is dropped, whoever finds it out. */
  private onMessage(data: string) {
    try {
      const packet = JSON.parse(data) as ImPacket | null
      if (packet) this.handle({ ...packet, apcode: Number(packet.apcode) })
    } catch (error) {
      writeLog(3, error)
    }
  }

  private handle(packet: ImPacket) {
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
        // Before the sign-in everything is refused, and goes out again after it.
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
    imClient.hooks.status({ isShow: false, msg: '' })
    for (const message of imClient.queues.values()) this.transmit(message)
  }

  private transmit({ msg, userid, seqno, orefid, oreftype, reftype, refid }: ImMessage) {
    const kind = reftype === 0 ? PRIVATE : CHANNEL
    const to = reftype === 0 ? { userid: refid } : { chlid: refid }
    const body = { ...to, fromid: userid, orefid, oreftype, msg: JSON.stringify(msg) }
    this.sendPacket(kind, seqno, JSON.stringify(body))
  }

  /** Enters a channel; channel 0 and a connection not signed in refuse. */
  doenter(channel: number | string): false | void {
    const chlid = whole(channel)
    if (!this.signedIn || chlid < 1) return false
    this.channel = chlid
    this.sendPacket(ENTER, this.seqno(), JSON.stringify({ chlid, userid: this.userid }))
  }

  /**
   * Sends a message (its content as JSON text) to a person, or to a channel with `reftype` 1. It is
   * kept until it is acknowledged, also while there is no connection.
   */
  dochat(
    fromid: number,
    content: string,
    to: number | string,
    kind: number | string = 0,
  ): ImMessage | false {
    const msg = content.trim()
    const refid = whole(to)
    const reftype = whole(kind)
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
  try {
    const reply = await httpRequest<ApiReply & { wsinc: Credentials }>(
      APIPATH.tools_websocks,
      { chnid },
      true,
    )
    // Who has signed out meanwhile must not be connected again.
    if (token !== getToken()) return false
    if (succeeded(reply)) new Connection(reply.wsinc)
    else {
      imClient.retryAt = Infinity
      showToast(reply?.msg || '网络恍惚了一下,请重新连接...')
    }
  } catch (error) {
    writeLog(3, error)
    if (token === getToken()) imClient.hooks.status(LOST)
  }
  return false
}

/** The one real-time chat client of the app. */
export const imClient = {
  /** Whose messages these are, and the sign-in under which they may go out. */
  userid: 0,
  token: '',
  /** The open socket, and the sign-in that it carries. */
  socks: null as Socket | null,
  websocket: null as Connection | null,
  /** What messages sent from now on are about. */
  reftype: 0,
  refid: 0,
  /** Messages not acknowledged yet, by sequence number; the talks show them. */
  queues: shallowReactive(new Map<string, ImMessage>()),
  /** Messages that the chat server has not taken, until their words are back in the field. */
  refused: shallowReactive(new Set<ImMessage>()),
  /** Acknowledged messages that the service has not been told of yet. */
  sntQueue: [] as ImMessage[],
  hooks: {
    status: log('status'),
    error: log('error'),
  } as ImHooks,
  timer: undefined as ReturnType<typeof setInterval> | undefined,
  /** From then on (in seconds) a dead connection is replaced; never after a refusal. */
  retryAt: 0,

  /** The connection that is on its way, and the sign-in that it is for. */
  connecting: null as { token: string; done: Promise<false> } | null,

  /** Connects, signed in only; a connection there is gets replaced. */
  init(chnid = 0): Promise<false> {
    const token = getToken()
    if (!token) return Promise.resolve(false)
    imClient.retryAt = timeStamp() + ACK_TIMEOUT
    if (imClient.connecting?.token !== token) {
      const connecting = { token, done: connect(token, chnid) }
      imClient.connecting = connecting
      void connecting.done.then(() => {
        if (imClient.connecting === connecting) imClient.connecting = null
      })
    }
    return imClient.connecting!.done
  },

  /** Says something to a person or in a channel, like `dochat`. Before the app has connected it waits for that. */
  say(fromid: number, content: string, to: number, kind = 0): ImMessage | false {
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
    return message
  },

  /** What the last user of the phone left behind is not for another one to send. */
  serve(userid: number) {
    imClient.token = getToken()
    if (userid === imClient.userid) return
    imClient.queues.clear()
    Object.assign(imClient, { userid, sntQueue: [] })
  },

  /** Until the next sign-in has its connection, nobody knows whether it is the same user's. */
  isServing: () => imClient.token === getToken(),

  /** There is no network: the socket closes, and the chat pages hear of it. */
  drop() {
    const { socks, websocket } = imClient
    imClient.connecting = null
    socks?.close()
    if (websocket) websocket.onClose()
    else if (getToken()) imClient.hooks.status(LOST)
  },

  /** Sets what messages are about. From the first time on the client looks after what it has sent. */
  reset(reftype: number, refid: number) {
    Object.assign(imClient, { reftype, refid })
    imClient.timer ??= setInterval(() => {
      imClient.revive()
      imClient.timerFunc()
    }, 1500)
  },

  /** Makes a new connection in the place of a dead one: on a bad line nobody else may tell. */
  revive() {
    const [oldest] = imClient.queues.values()
    const isLate = !!oldest && oldest.stime + ACK_TIMEOUT < timeStamp()
    const isDead = isLate || !imClient.websocket?.signedIn
    if (!isDead || !isConnected() || imClient.retryAt >= timeStamp()) return
    // A call without an answer holds up no other.
    imClient.connecting = null
    void imClient.init()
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

  /** A message has arrived, on whatever way. */
  settle(message: ImMessage) {
    if (!imClient.queues.has(message.seqno)) return
    emit('onChatSent', message)
    imClient.queues.delete(message.seqno)
  },

  /** A message that is not taken must not look as if it were, nor come out later. */
  refuse({ seqno = '', msg }: ImPacket) {
    const message = imClient.queues.get(seqno)
    if (!message) return
    imClient.queues.delete(seqno)
    imClient.refused.add(message)
    showToast(msg || '消息未能发出')
  },

  /** The messages to people (0) or to channels that were not acknowledged. */
  waiting: (kind: number) =>
    [...imClient.queues.values()].filter(({ reftype }) => reftype === kind),

  /** Tells the service of the messages acknowledged since the last time. */
  timerFunc() {
    if (!imClient.sntQueue.length || !imClient.isServing()) return
    const qmsgs = imClient.sntQueue
    imClient.sntQueue = []
    const { reftype, refid } = imClient
    httpRequest(APIPATH.webim_timer, { qmsgs, reftype, refid }, true).catch(log('report'))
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
