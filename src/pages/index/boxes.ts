import { h } from 'vue'
import ForumPane from '@/areas/anonymous/ForumPane.vue'
import StarsPane from '@/areas/charity/StarsPane.vue'
import SquarePane from '@/areas/chat/SquarePane.vue'
import BoxList from '@/areas/home/BoxList.vue'
import EventsPane from '@/areas/home/EventsPane.vue'
import type { Box } from '@/areas/home/homeBoxes'
import SayingPane from '@/areas/home/SayingPane.vue'
import SplashPane from '@/areas/home/SplashPane.vue'
import VideoPane from '@/areas/home/VideoPane.vue'
import InterviewsPane from '@/areas/radio/InterviewsPane.vue'
import PicturesPane from '@/areas/star/PicturesPane.vue'
import AlbumPane from '@/areas/starshow/AlbumPane.vue'
import RankPane from '@/areas/starshow/RankPane.vue'
import ShowsPane from '@/areas/starshow/ShowsPane.vue'
import StudyPane from '@/areas/study/StudyPane.vue'

const icon = (name: string) => `/static/image/tabBar/default/${name}.png`
const nth =
  (index: number): Box['head'] =>
  ({ indexIcon }) => ({ ads: indexIcon?.[index] })

/** Boxes below the links of the home tab. Each area provides its own panes. */
const boxes: readonly Box[] = [
  {
    title: '饭圈女孩们看上哪个？~',
    icon: icon('QVshowstar'),
    head: ({ starShow }) => starShow,
    key: 'starShow',
    needs: 'starShowData',
    page: '/pages/star/starshow/index',
    panes: [{ name: '选秀', component: ShowsPane }],
  },
  {
    title: '每周一与明星面对面~',
    icon: icon('QVbroadcast'),
    head: ({ starInterview }) => starInterview,
    key: 'starInterview',
    needs: 'starInterviewData',
    page: '/pages/star/broadcast/index',
    panes: [{ name: '专访', component: InterviewsPane }],
  },
  {
    title: '正能量',
    icon: icon('icon-01'),
    head: nth(0),
    key: 'starPositive',
    panes: [
      { name: '党建学习', component: StudyPane },
      { name: '明星公益榜', component: StarsPane, isCharity: true },
      { name: '事件记录', component: EventsPane },
    ],
  },
  {
    title: '小讨论',
    icon: icon('icon-02'),
    head: nth(1),
    key: 'starForum',
    panes: [
      { name: '聊天室', component: SquarePane },
      { name: 'zu圈', component: ForumPane },
      { name: '卧谈会', component: SayingPane, props: { kind: 'bedtimeChat' } },
    ],
  },
  {
    title: 'Kiv数据',
    icon: icon('icon-05'),
    head: nth(4),
    key: 'starDataRank',
    panes: [
      { name: '购买力', component: RankPane, props: { measure: 1 } },
      { name: '活跃度', component: RankPane, props: { measure: 2 } },
      { name: '关注度', component: RankPane, props: { measure: 3 } },
      { name: '韩流唱片', component: AlbumPane },
    ],
  },
  {
    title: '新锐介绍',
    icon: icon('icon-04'),
    head: nth(3),
    panes: [
      { name: '早安说', component: SayingPane, props: { kind: 'morningSaid' } },
      { name: '开屏相册', component: SplashPane },
      { name: '明星祝福', component: VideoPane, props: { ostype: 2 } },
    ],
  },
  {
    title: '饭制作',
    icon: icon('icon-03'),
    head: nth(2),
    panes: [
      { name: '视频电台', component: VideoPane, props: { ostype: 3 }, key: 'starWork' },
      { name: '安利美图', component: PicturesPane },
    ],
  },
]

export default () => h(BoxList, { boxes })
