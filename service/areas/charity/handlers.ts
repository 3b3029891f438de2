import { area } from '../../core/area'
import { config } from './catalogue'

area({
  '/benefit/config': () => ({ config }),
})
