/** Progress through the script of an interview: answers, jumps and going back decide which step is next. */

export const QUESTION = 1
export const RECORDING = 3
export const CLIP = 4

export interface Option {
  text: string
  /** Id of the step that this answer leads to. */
  srcid?: number
}

export interface Step {
  id: number
  /** `QUESTION`, `RECORDING` or `CLIP`. Any other value is a text. */
  ostype: number
  /** The text, or the file name of a recording or clip. */
  subject: string
  options: Option[]
  /** Id of the next step, if it is not the following one. */
  nextid?: number
  /** 1 if the interview ends here. */
  isend?: number
  /** 1 if a star is speaking, otherwise the host. */
  isstar?: number
  /** Set if another star than the interviewed one is speaking. */
  starid?: number
  star?: { star: string; avatar: string }
  /** Number of replies. */
  comments: number
}

/** A step that was shown: its index in the script, and the index of the selected answer. */
export interface Passed {
  index: number
  answer?: number
}

export interface InterviewProgress {
  steps: readonly Passed[]
  /** Index of the current step in `steps`. After going back, later steps follow it. */
  at: number
}

export const START: InterviewProgress = { steps: [], at: -1 }

export const OVER = '对话已结束'
const UNANSWERED = '请选择答案'
export const BROKEN = '配置有误，请联系管理员'

/**
 * Finds the target of a jump. Branches may meet again at a step before the current one, which an earlier jump has
 * skipped. The search starts later with each shown step, so that no interview goes in circles.
 */
function find(script: readonly Step[], wanted: number, { steps, at }: InterviewProgress) {
  const current = steps[at]!.index
  const first = Math.min(at, current)
  return script.findIndex(({ id }, index) => index >= first && index !== current && id === wanted)
}

/**
 * Continues after the current step. Returns the same walk if there is no next step, or a message if the user can't
 * continue.
 */
export function goOn(script: readonly Step[], walk: InterviewProgress): InterviewProgress | string {
  const front = walk.steps[walk.at]
  const step = front && script[front.index]
  let next = (front?.index ?? -1) + 1
  if (front && step) {
    if (step.isend === 1) return OVER
    if (step.ostype === QUESTION) {
      if (front.answer === undefined) return UNANSWERED
      const { srcid } = step.options[front.answer]!
      next = srcid ? find(script, srcid, walk) : -1
      if (next < 0) return BROKEN
    } else if (step.nextid) {
      const jump = find(script, step.nextid, walk)
      if (jump >= 0) next = jump
    }
  }
  if (!script[next]) return walk
  const steps = [...walk.steps.slice(0, walk.at + 1), { index: next }]
  return { steps, at: steps.length - 1 }
}

/** Answers a question and makes it the current step. Later steps stay until the next step replaces them. */
export function answer(walk: InterviewProgress, place: number, option: number): InterviewProgress {
  const { index } = walk.steps[place]!
  return { steps: walk.steps.with(place, { index, answer: option }), at: place }
}

export const goBack = ({ steps }: InterviewProgress, place: number): InterviewProgress => ({
  steps,
  at: place,
})
