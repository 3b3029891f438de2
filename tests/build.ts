import { buildAll } from '../scripts/build.js'

/** Journeys test the production build. */
export default buildAll
