import { reactive } from 'vue'
import { APIPATH } from '@/libs/config'
import { useEvent } from '@/platform/events'
import { snapshot } from '@/state/recordsById'
import { Rows } from '@/state/loads'
import { useMediav2Srv, type PictureFilter, type PictureList, type PicturePost } from './mediav2Srv'

declare module '@/platform/events' {
  interface AppEvents {
    /** A picture was deleted or hidden; the lists let go of it. */
    onPictureGone: number
    /** The user has posted something: the feeds load anew. */
    onPicturePosted: void
  }
}

/**
 * Pictures for a page: a feed, what a search found, what a fan has posted. The picture page is handed the
 * list itself, so that both go on in it:
 *
 *     const pictures = usePictures()
 *     mediav2Srv.go2Detail({ of: pictures, args, index })
 *
 * `first` are pictures that were chosen for everybody, and don't tell what this user likes; the list goes on
 * behind them.
 */
export function usePictures(first: readonly PicturePost[] = []): PictureList {
  const mediav2Srv = useMediav2Srv()
  const { known } = mediav2Srv
  const shelf = reactive({
    rows: first.flatMap(
      (row) => known[row.id] ?? mediav2Srv.know({ ...row, islike: undefined }) ?? [],
    ),
  })
  const rows = new Rows(shelf as { rows: PicturePost[] })
  useEvent('onPictureGone', (id) => {
    shelf.rows = shelf.rows.filter((row) => row.id !== id)
  })
  return rows.list((args: PictureFilter) => {
    const asked = snapshot(mediav2Srv.known)
    return rows.load(APIPATH.starv2_medialist, args, {
      shape: (row) => mediav2Srv.know(row, asked) ?? [],
    })
  })
}
