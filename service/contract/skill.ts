/*
 * Lists the request and response fields for two kinds of offers: tasks that users post and
 * services that merchants sell. Both have calls to publish, refresh, list and show them, and a
 * build call that answers with `charge` and `ordersn`. A task then moves through separate calls
 * for accepting, confirming, grading and refunding, which take a `taskid`. `/skill/task/candidate`
 * takes the task's `idstr` instead and returns the task's `id` along with the applicants.
 */
import type { Calls } from '.'

/**
 * Shared by the three lists of a user's own jobs, which also take identical requests.
 * `getTaskDetail` does not use it: that response adds `isaccept`, `sharelink` and `sharetext`, and
 * leaves out fields such as `serviceid` and `merchantid`. A new field for both has to be added in
 * both places.
 */
const JOB = `
  id idstr userid opuserid title desc ads thumbs ostype reftype price amount expire stime status
  ischeck isfinish isconfirm isgrade isoverpay refundstatus eventid original serviceid merchantid
  sdesc sn addtime user
`

/**
 * The two service details differ in shape. `getServiceDetail` answers with a merchant and a list
 * of `services`, and its `idstr` may be left out; `getServiceDetailv2` requires `idstr` and
 * answers with one `service` record, so their responses cannot be exchanged.
 */
export const skill = {
  '/skill/doTask': ['id idstr title desc ads reftype thumbs ostype price expire', ''],
  '/skill/doMerchant': ['id idstr title desc ads thumbs services price?', 'status'],
  '/skill/delService': ['merchantid id', ''],
  '/skill/reflushService': ['id', ''],
  '/skill/reflushTask': ['id', ''],
  '/skill/getTasks': [
    'ostype? query? offset limit',
    'list[idstr ostype ads title price stime status] total',
  ],
  '/skill/getServices': ['', 'list'],
  '/skill/getServicesv2': [
    'ostype query maxprice? minprice? isSearch? offset limit',
    'list[idstr ostype ads title price]',
  ],
  '/skill/getTaskDetail': [
    'idstr',
    `
      datas{
        id idstr userid opuserid title desc ads thumbs ostype reftype price amount expire stime
        status ischeck isaccept isfinish isconfirm isgrade isoverpay refundstatus eventid sharelink
        sharetext
      }
    `,
  ],
  '/skill/getTaskBasic': ['id', 'datas{id idstr title ads price amount}'],
  '/skill/getServiceBasic': ['id', 'datas{id idstr title ads price}'],
  '/skill/getServiceDetail': [
    'idstr?',
    `
      datas{
        id idstr userid status title ads thumbs desc price minprice ostypes grade stime sharetext
        services[id title ostype price desc ads thumbs status]
      }
    `,
  ],
  '/skill/getServiceDetailv2': [
    'idstr',
    `
      datas{
        id userid midstr title ads desc thumbs sharetext
        service{id idstr title ostype price grade desc}
      }
    `,
  ],
  '/skill/mines/tasks': ['query ostype offset limit', `list[${JOB}]`],
  '/skill/task/mines': ['query ostype offset limit', `list[${JOB}]`],
  '/skill/task/status': ['taskid status', ''],
  '/skill/task/grade': ['taskid grade', ''],
  '/skill/task/accept': ['taskid', ''],
  '/skill/task/candidate': [
    'idstr offset limit',
    'list[userid idstr title desc grade sales] task{id opuserid amount} idstr',
  ],
  '/skill/task/dotrade': ['taskid', ''],
  '/skill/task/doconfirm': ['taskid merchantid', ''],
  '/skill/task/overpay': ['taskid', ''],
  '/skill/task/build': ['paytype channel amount taskid vcardid', 'charge ordersn'],
  '/skill/task/refund': ['title thumbs data taskid', ''],
  '/skill/task/drawback': ['taskid', ''],
  '/skill/service/mines': ['query ostype offset limit', `list[${JOB}]`],
  '/skill/service/notify': ['taskid', ''],
  '/skill/service/status': ['merchantid status', ''],
  '/skill/service/build': ['paytype channel remark item merchantid vcardid', 'charge ordersn'],
} satisfies Calls
