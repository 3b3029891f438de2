/*
 * Runs the chat over WebSocket, with its state held in memory. A user first calls
 * `/config/websocks`, which stores a one-time key and returns it with the socket's address. The
 * client connects to `/im` and presents the key in packet 1. After that it can enter a channel
 * (2), write to a user (3) or write to a channel (4). `handle` does the work and returns a code,
 * which goes back under the packet's own `apcode` and `seqno`, while pushes to others go out
 * through `sendToUser` and `sendToChannel`.
 */
import type { Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import { area, number } from './area'
import { seconds } from './clock'
import { nextId } from './db'

/** The chat server: who is connected, in which channel, and who gets which packet. */

interface Client {
  socket: WebSocket
  /**
   * 0 until packet 1 succeeds; packets 2 to 4 are refused while it is 0.
   */
  userid: number
  /**
   * -1 until packet 2 names a channel, so a new connection gets nothing that is meant for channel
   * 0.
   */
  channel: number
  user: unknown
}

/** Keys that let a user sign in on the chat server, each once. */
const keys = new Map<string, number>()
/**
 * One entry per connection, not per user: someone connected twice is here twice.
 */
const clients = new Set<Client>()

const send = ({ socket }: Client, packet: object) => socket.send(JSON.stringify(packet))

/**
 * Reaches each connection of the user. With none open the packet is dropped, as nothing here
 * stores it for later.
 */
function sendToUser(userid: number, packet: object) {
  for (const client of clients) if (client.userid === userid) send(client, packet)
}

function sendToChannel(channel: number, packet: object) {
  for (const client of clients) if (client.channel === channel) send(client, packet)
}

/**
 * Returns 0 when the packet was carried out and 1 when it was refused. Pushes leave before the
 * return, so a sender who is also a receiver sees the push before the reply.
 */
function handle(client: Client, apcode: number, body: Record<string, unknown>): number {
  const { orefid = 0, oreftype = 0, msg } = body
  const stime = seconds()
  switch (apcode) {
    case 1: {
      const userid = keys.get(String(body.vkey))
      // The key must exist and belong to the user named in the packet. A mismatch returns before
      // the deletion, so the key stays usable for its owner.
      if (!userid || userid !== number(body.userid)) return 1
      keys.delete(String(body.vkey))
      // Changes the object that is already in `clients`, so `sendToUser` finds this connection
      // from now on.
      Object.assign(client, { userid, user: body.user })
      return 0
    }
    case 2: {
      if (!client.userid) return 1
      client.channel = number(body.chlid)
      // Counted after the switch, so the newcomer is included: with two connections already in the
      // channel, `nsize` is 3.
      const nsize = [...clients].filter(({ channel }) => channel === client.channel).length
      sendToChannel(client.channel, { apcode: 5, msg: { nsize, user: client.user } })
      return 0
    }
    case 3: {
      if (!client.userid) return 1
      // The row is encoded here and again by `send`, so a receiver has to parse `msg` a second
      // time. The announcement of packet 2 carries a plain object instead.
      const row = JSON.stringify({ fromid: client.userid, orefid, oreftype, msg, stime })
      sendToUser(number(body.userid), { apcode: 255, msg: row })
      return 0
    }
    case 4: {
      if (!client.userid) return 1
      const row = JSON.stringify({ id: nextId('channel'), orefid, oreftype, msg, stime })
      // The target is the packet's `chlid`, not `client.channel`, so the sender sees its own
      // message only if it has entered that same channel.
      sendToChannel(number(body.chlid), { apcode: 254, msg: row })
      return 0
    }
    default:
      return 1
  }
}

/** Lets the chat server answer on the service's own address, under `/im`. */
export function startChat(server: Server) {
  // With `noServer` it opens no port of its own and gets its connections from the `upgrade`
  // handler below. A message above 65536 bytes makes `ws` close the connection.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 })
  server.on('upgrade', (request, socket, head) => {
    if (request.url !== '/im') return
    sockets.handleUpgrade(request, socket, head, (webSocket) => {
      const client: Client = { socket: webSocket, userid: 0, channel: -1, user: null }
      clients.add(client)
      // Without this, later pushes would still be sent to the closed socket.
      webSocket.on('close', () => clients.delete(client))
      webSocket.on('message', (data) => {
        try {
          const { apcode, seqno, msg } = JSON.parse(String(data)) as Record<string, string>
          // `msg` is JSON text inside the JSON packet. If it is absent, parsing throws and the
          // connection is closed.
          const code = handle(client, Number(apcode), JSON.parse(msg!) as Record<string, unknown>)
          send(client, { apcode: Number(apcode), seqno, code })
        } catch {
          webSocket.close()
        }
      })
    })
  })
}

area({
  '/config/websocks': ({ me, body, origin }) => {
    const vkey = crypto.randomUUID()
    keys.set(vkey, me.id)
    // Only the leading `http` is replaced, so an `https` origin gives `wss` and an `http` origin
    // gives `ws`.
    return {
      wsinc: {
        uri: `${origin.replace(/^http/, 'ws')}/im`,
        vkey,
        exp: 0,
        userid: me.id,
        chnid: number(body.chnid),
        user: { userid: me.id, avatar: me.avatar },
      },
    }
  },

  '/skill/webim/setmsgs': () => ({}),
})
