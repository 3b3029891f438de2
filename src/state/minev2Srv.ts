import { defineModule } from './defineModule'

/** The user's community figures, follows and filters. */
export const useMinev2Srv = defineModule('minev2Srv', () => ({}), {})
