import { buildAll } from '../scripts/build.js'

/** The journeys go through the app as it is shipped. */
export default buildAll
