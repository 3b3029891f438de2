import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { Identity, Speaker } from '@/areas/anonymous/anonySrv'
import { useBusy } from '@/components/useBusy'
import { useRecord } from '@/components/loading/useRecord'
import { removeSent } from '@/components/talk/removeSent'
import { showToast } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { useBroadcastSrv, type TopicReply } from './broadcastSrv'
import { goOn, OVER, START, type InterviewProgress } from './script'

/** Delay in ms before the first step, so that the user can look at the page. */
const PAUSE = 500

/** State of an interview page: progress through the script, and replies to the current step. */
export function useInterview() {
  const broadcastSrv = useBroadcastSrv()
  const topic = useRecord((id: string) => broadcastSrv.doDetail({ id: Number(id) }), {
    by: 's',
    reload: false,
  })
  const script = computed(() => topic.record.value?.dialogue ?? [])
  const walk = shallowRef<InterviewProgress>(START)
  const front = computed(() => {
    const { steps, at } = walk.value
    return steps[at] && script.value[steps[at].index]
  })

  function next() {
    const step = goOn(script.value, walk.value)
    if (typeof step === 'string') showToast(step)
    else walk.value = step
  }

  /** Whether the current step is the last one. */
  const isOver = computed(() => {
    const step = goOn(script.value, walk.value)
    return step === OVER || step === walk.value
  })

  const { after } = useTimers()
  watch(topic.record, (found, before) => void (found && !before && after(PAUSE, next)), {
    immediate: true,
  })

  /** Loaded replies, and the number of the user's own new ones, by step id. */
  const replies = reactive<Record<number, TopicReply[]>>({})
  const own = reactive<Record<number, number>>({})
  watch(front, async (step) => {
    if (!step?.comments || replies[step.id]) return
    const found = await broadcastSrv.doReplys({
      dialogueid: step.id,
      topicid: topic.record.value!.id,
    })
    replies[step.id] = [...(replies[step.id] ?? []), ...found]
  })

  const text = ref('')
  const { busy, run } = useBusy()

  /** Sends a reply. It is shown immediately, before all others. */
  const say = (user: Speaker, isanonymous: Identity) =>
    run(async () => {
      const step = front.value
      const typed = text.value
      const words = typed.trim()
      if (!words) return showToast('请输入要回复的内容')
      if (!step) return
      const said = {
        isanonymous,
        text: words,
        user,
        dialogueid: step.id,
        topicid: topic.record.value!.id,
      }
      const id = await broadcastSrv.doPushReplys(said)
      if (!id) return
      removeSent(text, typed)
      own[step.id] = (own[step.id] ?? 0) + 1
      replies[step.id] = [{ id, text: words, user }, ...(replies[step.id] ?? [])]
    })

  return {
    topic,
    script,
    walk,
    front,
    isOver,
    next,
    passing: computed(() => (front.value && replies[front.value.id]) ?? []),
    commentsOn: ({ id, comments }: { id: number; comments: number }) => comments + (own[id] ?? 0),
    text,
    busy,
    say,
  }
}
