import { useRows } from '@/components/lists/useRows'
import { APIPATH } from '@/libs/config'
import { useEvent } from '@/platform/events'
import { useMediav2Srv, type PictureFilter, type PictureList, type PicturePost } from './mediav2Srv'

declare module '@/platform/events' {
  interface AppEvents {
    /** The user has deleted or hidden this picture. All lists remove it. */
    onPictureGone: number
    /** The user has posted a picture. The feeds reload. */
    onPicturePosted: void
  }
}

/** The service expects all fields of a filter, also the unused ones. */
const EVERYTHING = { userid: 0, starid: 0, topicid: 0, query: '', tagid: 0, sorts: 0 }

/**
 * Lists pictures for a page: a feed, search results, or the posts of a fan. Pass the list itself to the picture page,
 * so that further pages appear in both:
 *
 *     const pictures = usePictures()
 *     mediav2Srv.go2Detail({ of: pictures, args, index })
 *
 * `first` are pictures that were chosen for all users, so they don't say what this user likes. The list continues after
 * them.
 */
export function usePictures(first: readonly PicturePost[] = []): PictureList {
  const { known, know } = useMediav2Srv()
  const pictures = useRows<PicturePost, PictureFilter>(
    APIPATH.starv2_medialist,
    { shape: know },
    first.map((row) => known[row.id] ?? know({ ...row, islike: undefined })),
  )
  useEvent('onPictureGone', (gone) => pictures.remove(({ id }) => id === gone))
  const { load } = pictures
  return Object.assign(pictures, {
    load: (args: PictureFilter) => load({ ...EVERYTHING, ...args }),
  })
}
