import { expect, test } from 'vitest'
import { emotionList } from '@/libs/constants'
import { artwork } from './artwork'
import { emoticons } from './emoticons'
import { pictures } from './pictures'

test('every picture can be drawn: all its icons exist', () => {
  const broken = Object.entries(pictures).flatMap(([path, draw]) => {
    try {
      return draw().includes('NaN') ? [path] : []
    } catch (error) {
      return [`${path}: ${error}`]
    }
  })
  expect(broken).toEqual([])
})

test('each emoticon has its own picture, in the order that the chats use', () => {
  expect(Object.keys(emoticons)).toEqual(emotionList)
  const drawn = emotionList.map((_, number) => pictures[`../../emoji/emotion/${number}.gif`]!())
  expect(new Set(drawn).size).toBe(105)
})

test('every picture exists that the app or the service refers to by its full path', () => {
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

test('an unknown emoji throws an error with its name', () => {
  expect(() => artwork({ emoji: 'constructor' })).toThrow('"constructor"')
})
