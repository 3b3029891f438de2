import { expect, test } from 'vitest'
import { codeRule, passwordRule } from '@/areas/account/accountRules'
import { VCheck, VError, VItem, type Check } from './validator'

const error = 'no'

test.each<[Omit<Check, 'error'>, passing: unknown[], failing: unknown[]]>([
  [
    { checkType: 'string', checkRule: '6,64' },
    [' abc def ', 'a'.repeat(64)],
    ['abcde ', 'a'.repeat(65), undefined],
  ],
  [{ checkType: 'string', checkRule: '3,' }, ['abc'], ['    ']],
  [{ checkType: 'int', checkRule: '0,5' }, ['-12', 7], ['0', '012', '1234567']],
  [
    { checkType: 'between', checkRule: '0.01,99999' },
    ['0.01', '99999', '12.', 5],
    ['0', '99999.5', '1e2', '', '+5', '.5', undefined],
  ],
  [{ checkType: 'same', checkRule: 5 }, ['5'], ['6', '']],
  [{ checkType: 'notsame', checkRule: 'old' }, ['new'], ['old']],
  [{ checkType: 'reg', checkRule: 'http' }, ['see https://a.cn'], ['a.cn']],
  [{ checkType: 'in', checkRule: [1, 2] }, [1], ['1', 3]],
  [{ checkType: 'email' }, ["o'neil.x+1@mail.a-b.cn"], ['a@b', 'a b@c.cn', '@b.cn']],
  [{ checkType: 'date' }, ['2020-5-1 10:00', '20200501'], ['2020/05/01', '']],
  [
    { checkType: 'phoneno' },
    ['13800000001', '+8613800000001', '1234567'],
    ['123456', '1'.repeat(16), '138 0000 0001', ''],
  ],
  [
    { checkType: 'idcard' },
    ['110101199003070012', '11010119900307001x', 'A123456(A)', 'A123456789', '1234567(8)'],
    ['1101011990030700', 'a123456789', 'A123456(B)', '2234567(8)'],
  ],
  [{ checkType: 'zipcode' }, ['100000'], ['10000', '1000000']],
  [{ checkType: 'notnull' }, [0, 'a', [1]], ['', [], null, undefined]],
  [{ checkType: 'misspelt' as 'date' }, [undefined], []],
])('%o', (check, passing, failing) => {
  const passes = (value: unknown) => VItem(value, { ...check, error } as Check)
  expect(passing.filter((value) => !passes(value))).toEqual([])
  expect(failing.filter(passes)).toEqual([])
})

test('checking a form stops at the first failure and returns its message', () => {
  const rules = [passwordRule('loginpw', 'a b c d e f'), codeRule('scode')]
  const errorOf = (loginpw: string, scode = '1234') =>
    VCheck({ loginpw, scode }, rules) ? '' : VError()
  expect(errorOf('')).toBe('请输入密码')
  expect(errorOf('abcdef')).toBe('两次输入的密码不一致，请重新输入')
  expect(errorOf('a b c d e f')).toBe('')
  for (const scode of ['123', '123456', '1234a', ' 1234']) {
    expect(errorOf('a b c d e f', scode)).toBe('短信验证码应为数字且4-5个字符之间')
  }
  expect(VCheck({ a: 1 }, [{ name: 'a' } as never])).toBe(false)
  expect(VError()).toBe('request validator arguments error')
})
