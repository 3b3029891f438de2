/*
 * Lists the fields for a station's public accounts. Bills belong to a `projectid`, the user calls
 * manage who takes part, comments hang on a bill, and the two stats calls supply the charts. Most
 * requests name the station by `sid`.
 */
import type { Calls } from '.'

/**
 * A bill is `prjbillid` in the detail, edit and delete calls but `billid` in the comment calls.
 * Paging varies too: `listBill`, `prjUsers` and `stations` use `start`, while `listComment`
 * requires `offset` and has `start` only sometimes. `lineStats` adds `symd` to each row of
 * `pieStats`, giving one value per project and date.
 */
export const ledger = {
  '/idols/bills/stats': [
    'sid',
    'stats{avatar name lastAmount isopenbill prjusers projects tpl} projects[id name color remark]',
  ],
  '/idols/bills/setBillState': ['sid isopen', ''],
  '/idols/bills/listBill': [
    'sid projectid query symd eymd start limit',
    'list[id day amount project color remark] stats{income payout}',
  ],
  '/idols/bills/billDetail': [
    'sid prjbillid',
    'datas{id projectid addtime amount nick remark thumbs comments}',
  ],
  '/idols/bills/editBill': ['sid prjbillid projectid amount addtime nick remark thumbs', ''],
  '/idols/bills/deleteBill': ['sid prjbillid', ''],
  '/idols/bills/editPlus': ['sid', 'link'],
  '/idols/bills/editProject': ['sid projectid name color remark', ''],
  '/idols/bills/deleteProject': ['sid projectid', ''],
  '/idols/bills/prjUsers': ['sid start limit', 'list[id user{id nick avatar} times lsttime]'],
  '/idols/bills/inviteLink': ['sid code hours times', 'link'],
  '/idols/bills/joinPrjUser': ['sid s', ''],
  '/idols/bills/deletePrjUser': ['sid id', ''],
  '/idols/bills/pubComment': ['billid text user touser pid lineid', 'id'],
  '/idols/bills/listComment': [
    'sid billid offset start? limit',
    'list[id user text stime comments childrens[id lineid user touser text]]',
  ],
  '/idols/bills/deleteComment': ['id billid', ''],
  '/idols/bills/stations': ['query start limit', 'list[id avatar name bills isopenbill]'],
  '/idols/bills/pieStats': ['sid symd eymd', 'list[projectid data]'],
  '/idols/bills/lineStats': ['sid symd eymd', 'list[symd projectid data]'],
} satisfies Calls
