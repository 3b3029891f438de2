import { build } from 'vite'

/** The journeys go through the app as it is shipped. */
export default async function buildApp() {
  await build({ logLevel: 'warn' })
}
