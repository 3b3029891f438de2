import { leavePage } from '@/libs/core'
import { useTimers } from '@/platform/clock'
import { usePage } from '@/platform/pages'

/**
 * Leaves the page after so many milliseconds, in which the person reads that it worked. Who has gone on
 * to another page by then stays there.
 */
export function useLeave() {
  const { inFront } = usePage()
  const { after } = useTimers()

  return (delay: number) =>
    new Promise<void>((left) =>
      after(delay, () => {
        if (inFront()) leavePage()
        left()
      }),
    )
}
