/** Returns a random id. `crypto.randomUUID` isn't available over plain http, with which a phone may open the app. */
export const randomId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('')
