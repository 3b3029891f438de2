import { APIPATH } from '@/libs/config'
import { submit, write } from '@/libs/core'
import { defineModule, type PagingArgs } from '@/state/defineModule'
import type { PictureTag } from './mediav2Srv'

/** A tag by which users find the pictures of a star. */
export interface Tag {
  id: number
  name: string
}

declare module '@/platform/storage' {
  interface Stored {
    dzTopicName: Tag
  }
}

/** A tag that the user is adding to a picture. Its `tagid` is 0 until it has a name. */
export type NewTag = Pick<PictureTag, 'tagid' | 'name' | 'pos'>

/** The tags of a star, and the tags on pictures. */
export const useTagsSrv = defineModule('tagsSrv', () => ({ tags: [] as Tag[] }), {
  doList(args: PagingArgs & { starid: number; query: string }) {
    return this.loadRows('tags', APIPATH.starv2_tagslist, args, { from: 'tags' })
  },

  /** Creates a tag, or finds the existing one with this name. */
  async doPublish(body: { starid: number; name: string }): Promise<Tag | false> {
    const reply = await submit<{ tagid: number }>(APIPATH.starv2_tagsaddtags, body)
    return !!reply && { id: reply.tagid, name: body.name }
  },

  /** Adds tags to a published picture, and returns the ids of their uses on it, which some services omit. */
  async tagsMedia(body: { mediaid: number; tags: NewTag[] }): Promise<number[] | false> {
    const reply = await submit<{ ids?: number[] }>(APIPATH.starv2_tagsmedias, body)
    return !!reply && (reply.ids ?? [])
  },

  /**
   * Removes a tag from a picture. If neither the tag nor the picture is the user's own, others review the request
   * first, and `remark` gives the reason.
   */
  tagsDelete: (body: { mediaid: number; id: number; tagid: number; remark: string }) =>
    write(APIPATH.starv2_tagsdelete, body),
})
