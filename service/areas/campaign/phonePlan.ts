import { pages } from '../../core/pages'
import { webPage } from '../../core/webPage'

/** The page of the partner that sells the phone plan for fans. */
pages.get('/m/plan.html', (context) =>
  context.html(
    webPage('粉丝专属流量卡', '追现场直播，不怕没流量', [
      ['套餐内容', '每月29元，含30GB直播和视频专属流量、10GB通用流量和100分钟通话。'],
      ['谁可以办理', '年满16周岁，凭本人身份证实名办理，每人限一张。'],
      [
        '怎么办理',
        '带上身份证到附近的营业厅，说明办理“粉丝专属流量卡”即可。激活后按月计费，随时可以退订。',
      ],
    ]),
  ),
)
