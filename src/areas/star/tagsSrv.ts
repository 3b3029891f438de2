import { APIPATH } from '@/libs/config'
import { submit, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { PictureTag } from './mediav2Srv'

/** A word by which the pictures of a star are found. */
export interface Tag {
  id: number
  name: string
}

declare module '@/platform/storage' {
  interface Stored {
    dzTopicName: Tag
  }
}

/** A tag that somebody puts on a picture. Until it has a name, its tag id is 0. */
export type NewTag = Pick<PictureTag, 'tagid' | 'name' | 'pos'>

/** The tags of a star, and those on pictures. */
export const useTagsSrv = defineModule('tagsSrv', () => ({ tags: [] as Tag[] }), {
  doList(args: PagingArgs & { starid: number; query: string }) {
    return this.loadRows('tags', APIPATH.starv2_tagslist, args, { from: 'tags' })
  },

  /** Makes a new tag, or finds the one that has this name. */
  async doPublish(body: { starid: number; name: string }): Promise<Tag | false> {
    const reply = await submit<{ tagid: number }>(APIPATH.starv2_tagsaddtags, body)
    return !!reply && { id: reply.tagid, name: body.name }
  },

  /** Puts tags on a picture that is posted already; gives their ids there. */
  async tagsMedia(body: { mediaid: number; tags: NewTag[] }): Promise<number[] | false> {
    return (await submit<{ ids: number[] }>(APIPATH.starv2_tagsmedias, body))?.ids ?? false
  },

  /** Takes a tag off a picture. When both are of others, staff decide by the reason in `remark`. */
  tagsDelete: (body: { mediaid: number; id: number; tagid: number; remark: string }) =>
    write(APIPATH.starv2_tagsdelete, body),
})
