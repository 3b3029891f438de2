import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { Identity, Speaker } from '@/areas/anonymous/anonySrv'
import { useBusy } from '@/components/useBusy'
import { useRecord } from '@/components/loading/useRecord'
import { removeSent } from '@/components/talk/removeSent'
import { showToast } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { onShow } from '@/platform/pages'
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

  /** Loaded replies, and the user's own new ones, by step id. */
  const replies = reactive<Record<number, TopicReply[]>>({})
  const own = reactive<Record<number, TopicReply[]>>({})

  /** After a failure, the replies load when the user returns to the step or to the page. */
  async function loadReplies() {
    const step = front.value
    if (!step?.comments || replies[step.id]) return
    const place = { dialogueid: step.id, topicid: topic.record.value!.id }
    const found = await broadcastSrv.doReplys(place)
    if (found) replies[step.id] = found
  }
  watch(front, loadReplies)
  onShow(loadReplies)

  /** Replies to the current step, with the user's own ones before all others. */
  const passing = computed(() => {
    const step = front.value?.id ?? 0
    const said = own[step] ?? []
    const others = replies[step]?.filter(({ id }) => !said.some((reply) => reply.id === id)) ?? []
    return [...said, ...others]
  })

  const text = ref('')
  const { busy, run } = useBusy()

  /** Sends a reply, which is then shown immediately. */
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
      const reply = await broadcastSrv.doPushReplys(said)
      if (!reply) return
      removeSent(text, typed)
      own[step.id] = [reply, ...(own[step.id] ?? [])]
    })

  return {
    topic,
    script,
    walk,
    front,
    isOver,
    next,
    passing,
    commentsOn: ({ id, comments }: { id: number; comments: number }) =>
      comments + (own[id]?.length ?? 0),
    text,
    busy,
    say,
  }
}
