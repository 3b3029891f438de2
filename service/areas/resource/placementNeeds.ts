import type { LineNeeds } from '@/areas/order/orderRecord'

/** Texts and material that the buyer of a placement has to provide. */

const PICTURE = '横版画面 3 × 1.5 米，JPG 或 PNG'

/** Required material by type of placement. */
const MATERIAL: Record<number, string> = {
  1: '灯箱画面 3 × 1.5 米，JPG 或 PNG',
  3: '横版视频 15 秒，MP4',
  4: '映前视频 15 秒，MP4',
  7: '圆形图案 6 × 6 厘米，PNG',
}

export const placementNeeds = (type: number): LineNeeds => ({
  size: MATERIAL[type] ?? PICTURE,
  medias: null,
  remarks: [
    { key: 'words', remark: '应援文字', placehold: '林夏 25 岁生日快乐', val: '' },
    {
      key: 'brand',
      remark: '落款',
      placehold: '林夏应援站',
      link: '/pages/helpcenter/index',
      val: '',
    },
  ],
})
