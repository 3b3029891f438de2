import { expect, test } from 'vitest'
import { formOf, newStar } from './starForm'

test('the form of a star with missing values can be edited and sent', () => {
  const known = { id: 3, star: '江野', ostype: 0 }
  const sent = { ...known, occupation: undefined, gender: null, hisdebut: '0000-00-00' }
  expect(formOf(sent as never)).toEqual({ ...newStar(), ...known })
})
