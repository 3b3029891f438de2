/** The walk through the script of an interview: which step follows, by answers, jumps and going back. */

export const QUESTION = 1
export const RECORDING = 3
export const CLIP = 4

export interface Option {
  text: string
  /** The id of the step to which this answer leads. */
  srcid?: number | string
}

export interface Step {
  id: number
  /** 1 a question, 3 a recording, 4 a clip, else a text. */
  ostype: number
  /** The words; of a recording or clip the name of its file. */
  subject: string
  options: Option[]
  /** The step that follows, when it isn't the next one. */
  nextid?: number | string
  /** 1 ends the interview. */
  isend?: number
  /** 1 when a star says it, else the host. */
  isstar?: number
  /** Another star than that of the interview. */
  starid?: number
  star?: { star: string; avatar: string }
  /** Replies to it. */
  comments: number
}

/** A step that was shown: its place in the script, and the place of the answer that was chosen. */
export interface Passed {
  index: number
  answer?: number
}

export interface Walk {
  steps: readonly Passed[]
  /** The place of the step in front; others may follow it after going back. */
  at: number
}

export const START: Walk = { steps: [], at: -1 }

export const OVER = '对话已结束'
const UNANSWERED = '请选择答案'
export const BROKEN = '配置有误，请联系管理员'

/** Jumps lead on, never back. */
const find = (script: readonly Step[], id: unknown, behind: number) =>
  script.findIndex((step, index) => index > behind && step.id === Number(id))

/** Goes on from the step in front: to the next one, nowhere when there is none, or a text says why not. */
export function goOn(script: readonly Step[], walk: Walk): Walk | string {
  const front = walk.steps[walk.at]
  const step = front && script[front.index]
  let next = (front?.index ?? -1) + 1
  if (front && step) {
    if (Number(step.isend) === 1) return OVER
    if (step.ostype === QUESTION) {
      if (front.answer === undefined) return UNANSWERED
      const { srcid } = step.options[front.answer]!
      next = srcid ? find(script, srcid, front.index) : -1
      if (next < 0) return BROKEN
    } else if (step.nextid) {
      const jump = find(script, step.nextid, front.index)
      if (jump >= 0) next = jump
    }
  }
  if (!script[next]) return walk
  const steps = [...walk.steps.slice(0, walk.at + 1), { index: next }]
  return { steps, at: steps.length - 1 }
}

/** Answers a question, which is in front again: what followed its other answer goes with the next step. */
export function answer(walk: Walk, place: number, option: number): Walk {
  const { index } = walk.steps[place]!
  return { steps: walk.steps.with(place, { index, answer: option }), at: place }
}

export const goBack = ({ steps }: Walk, place: number): Walk => ({ steps, at: place })
