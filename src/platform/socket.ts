export interface SocketEvents {
  open: () => void
  message: (data: string) => void
  error: (event: unknown) => void
  close: () => void
}

export interface Socket {
  send(text: string): void
  close(): void
}

/** Opens a websocket. It fails if it is not open after a minute. */
export function openSocket(url: string, events: SocketEvents): Socket {
  const socket = new WebSocket(url)
  const timeout = setTimeout(() => socket.close(), 60_000)
  socket.onopen = () => {
    clearTimeout(timeout)
    events.open()
  }
  socket.onmessage = ({ data }) => events.message(String(data))
  socket.onerror = events.error
  socket.onclose = () => {
    clearTimeout(timeout)
    events.close()
  }
  return {
    send: (text) => socket.readyState === WebSocket.OPEN && socket.send(text),
    close: () => socket.close(),
  }
}
