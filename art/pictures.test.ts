import { expect, test } from 'vitest'
import { emotionList } from '@/libs/constants'
import { artwork } from './artwork'
import { emoticons } from './emoticons'
import { pictures } from './pictures'

test('every picture can be drawn: all icons it names exist', () => {
  const broken = Object.entries(pictures).flatMap(([path, draw]) => {
    try {
      return draw().includes('NaN') ? [path] : []
    } catch (error) {
      return [`${path}: ${error}`]
    }
  })
  expect(broken).toEqual([])
})

test('each emoticon has a picture of its own, in the order in which the chats count them', () => {
  expect(Object.keys(emoticons)).toEqual(emotionList)
  const drawn = emotionList.map((_, number) => pictures[`../../emoji/emotion/${number}.gif`]!())
  expect(new Set(drawn).size).toBe(105)
})

test('every picture that the app or the service names by its whole path exists', () => {
  const sources = import.meta.glob<string>(['../src/**/*.{ts,vue}', '../service/**/*.ts'], {
    query: '?raw',
    import: 'default',
    eager: true,
  })
  const missing = Object.entries(sources).flatMap(([file, text]) =>
    [...text.matchAll(/\/static\/image\/([\w./,-]+\.(?:png|jpg))/g)]
      .filter(([, path]) => !(path! in pictures))
      .map(([path]) => `${file}: ${path}`),
  )
  expect(missing).toEqual([])
})

test('an unknown emoji is refused by name', () => {
  expect(() => artwork({ emoji: 'constructor' })).toThrow('"constructor"')
})
