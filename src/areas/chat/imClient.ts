import { APIPATH } from '@/libs/config'
import {
  clone,
  getToken,
  httpRequest,
  randStr,
  showToast,
  succeeded,
  timeStamp,
  writeLog,
  type ApiReply,
} from '@/libs/core'
import { emit, listen } from '@/platform/events'
import { openSocket, type Socket } from '@/platform/socket'

/** The kinds of packets on the wire. */
const LOGIN = 1
const ENTER = 2
const PRIVATE = 3
const CHANNEL = 4
const HEAD_COUNT = 5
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
  /** 1 once a private one was acknowledged. */
  cbChat?: number
}

/** The connection's state as the chat pages show it. */
export interface ImStatus {
  isShow: boolean
  msg: string
}

export interface ImHooks {
  status: (status: ImStatus) => void
  /** A message was acknowledged. */
  cbchat: (packet: ImPacket, message: ImMessage) => void
  /** Every packet, after the client's own handling. */
  onmessage: (packet: ImPacket) => void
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

const whole = (value: unknown) => Number.parseInt(String(value ?? ''), 10) || 0
const log = (what: string) => (value: unknown) => writeLog(3, `im ${what}`, value)

/** One sign-in to the chat server. A connection that a newer one has replaced changes nothing. */
class Connection {
  private signedIn = false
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
      if (!packet) return
      this.handle(packet)
      imClient.hooks.onmessage(packet)
    } catch (error) {
      writeLog(3, error)
    }
  }

  private handle(packet: ImPacket) {
    const accepted = Number(packet.code) === 0
    if (packet.apcode === LOGIN) this.answered(accepted)
    else if (packet.apcode === HEAD_COUNT)
      emit('onWebImStat', packet as unknown as { msg: HeadCount })
    else if (packet.apcode === PUSHED_PRIVATE) {
      emit('onWebImChat', { ostype: 1, nums: 1, msg: packet })
    } else if ((packet.apcode === PRIVATE || packet.apcode === CHANNEL) && accepted) {
      imClient.acknowledge(packet)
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
    for (const message of imClient.queues.values()) this.resend(message)
  }

  private resend({ msg, userid, seqno, orefid, oreftype, reftype, refid, stime }: ImMessage) {
    if (!msg || !userid || !stime) return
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
    const seqno = this.seqno()
    const subject = { orefid: imClient.refid, oreftype: imClient.reftype }
    const message: ImMessage = {
      msg: JSON.parse(msg) as Record<string, unknown>,
      userid: fromid,
      seqno,
      ...subject,
      reftype,
      refid,
      stime: timeStamp(),
    }
    const receiver = reftype === 0 ? { userid: refid } : { chlid: refid }
    const body = JSON.stringify({ ...receiver, fromid, ...subject, msg })
    this.sendPacket(reftype === 0 ? PRIVATE : CHANNEL, seqno, body)
    imClient.queues.set(seqno, message)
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
    else showToast(reply?.msg || '网络恍惚了一下,请重新连接...')
  } catch (error) {
    writeLog(3, error)
    if (token === getToken()) imClient.hooks.status(LOST)
  }
  return false
}

/** The one real-time chat client of the app. */
export const imClient = {
  /** Whose messages these are. */
  userid: 0,
  /** The open socket, and the sign-in that it carries. */
  socks: null as Socket | null,
  websocket: null as Connection | null,
  /** What messages sent from now on are about. */
  reftype: 0,
  refid: 0,
  /** Messages not acknowledged yet, by sequence number. */
  queues: new Map<string, ImMessage>(),
  /** Acknowledged messages that the service has not been told of yet. */
  sntQueue: [] as ImMessage[],
  hooks: {
    status: log('status'),
    cbchat: log('acknowledged'),
    onmessage: () => {},
    error: log('error'),
  } as ImHooks,
  timer: undefined as ReturnType<typeof setInterval> | undefined,

  /** The connection that is on its way, and the sign-in that it is for. */
  connecting: null as { token: string; done: Promise<false> } | null,

  /** Connects, signed in only; a connection there is gets replaced. */
  init(chnid = 0): Promise<false> {
    const token = getToken()
    if (!token) return Promise.resolve(false)
    if (imClient.connecting?.token !== token) {
      const connecting = { token, done: connect(token, chnid) }
      imClient.connecting = connecting
      void connecting.done.then(() => {
        if (imClient.connecting === connecting) imClient.connecting = null
      })
    }
    return imClient.connecting!.done
  },

  /** Who speaks before the app has connected waits for that. */
  async ready() {
    if (!imClient.websocket) await imClient.init()
    return imClient.websocket
  },

  /** What the last user of the phone left behind is not for another one to send. */
  serve(userid: number) {
    if (userid === imClient.userid) return
    imClient.queues.clear()
    Object.assign(imClient, { userid, sntQueue: [] })
  },

  /** There is no network: the socket closes, and the chat pages hear of it. */
  drop() {
    const { socks, websocket } = imClient
    socks?.close()
    if (websocket) websocket.onClose()
    else if (getToken()) imClient.hooks.status(LOST)
  },

  /** Sets what messages are about and starts the report of acknowledged ones afresh. */
  reset(reftype: number, refid: number) {
    Object.assign(imClient, { reftype, refid })
    clearInterval(imClient.timer)
    imClient.timer = setInterval(() => imClient.timerFunc(), 1500)
  },

  sethooks<Name extends keyof ImHooks>(name: Name, hook: ImHooks[Name]) {
    imClient.hooks[name] = hook
  },

  acknowledge(packet: ImPacket) {
    const message = imClient.queues.get(packet.seqno ?? '')
    if (!message) return
    imClient.hooks.cbchat(packet, message)
    imClient.sntQueue.push(clone(message))
    imClient.queues.delete(message.seqno)
  },

  /** Takes all messages that were not acknowledged. */
  clean(): ImMessage[] {
    const messages = clone([...imClient.queues.values()])
    imClient.queues.clear()
    return messages
  },

  /** Takes messages back that the service could not be told of. */
  keep(messages: ImMessage[]) {
    for (const message of messages) imClient.queues.set(message.seqno, message)
  },

  /** Tells the service of the messages acknowledged since the last time. */
  timerFunc() {
    if (!imClient.sntQueue.length) return
    const qmsgs = imClient.sntQueue
    imClient.sntQueue = []
    const { reftype, refid } = imClient
    httpRequest(APIPATH.webim_timer, { qmsgs, reftype, refid }, true).catch(log('report'))
  },
}

listen('onUserOnline', () => void imClient.init())
listen('onUserOffline', () => {
  const { socks } = imClient
  imClient.websocket = null
  imClient.socks = null
  socks?.close()
})
