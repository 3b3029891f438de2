import { appOrigin } from '@/platform/device'

/** Fixed values that connect the app to its service. The settings of a deployment are in `.env`. */
const env = import.meta.env

/** Default base address of the service. */
export const SAPI: string = env.VITE_SAPI || appOrigin()

/** Addresses of the server-list file, which is read at every launch. */
export const SAPP: string[] = [new URL(env.VITE_SAPP, SAPI).href]

export const APPNAME = 'Zelvo'

/** Ad placement of the banner below a payment. */
export const AD_BANNER: string = env.VITE_AD_BANNER

/** Ad placement of the video that earns coins. */
export const AD_REWARD: string = env.VITE_AD_REWARD

/** Public page that tracks a parcel. */
export const TRACKING: string = new URL(env.VITE_TRACKING, SAPI).href

/** Address of a user's Weibo page, without the account number at its end. */
export const WEIBO_PAGE: string = env.VITE_WEIBO_PAGE

/** Paths that the service has as well, but that the app doesn't call. */
export const UNCALLED = {
  tools_address: '/config/address',
  user_syncstats: '/user/stats/paystats',
  user_openid: '/user/openid',
  user_ordlogistics: '/user/order/logistics',
  user_stars: '/user/lstars',
  user_addstar: '/user/addstar',
  user_coins: '/user/coins',
  signin_clear: '/signin/clear',
  certify_notify: '/user/certify/notify',
  certify_check: '/user/certify/check',
  certify_submit: '/user/certify/submit',
  certify_bank: '/user/certify/bank',
  idols_lgupload: '/idols/mine/lgupload',
  idols_cfmpub: '/idols/mine/cfmpub',
  market_deposit: '/market/mine/deposit',
  news_index: '/news/post/main',
  news_like: '/news/post/dolike',
  starv2_rstars: '/starv2/rstars',
} as const

/** Paths of the service, relative to a base address. */
export const APIPATH = {
  ...UNCALLED,

  // adverts
  ads_lists: '/ads',

  // home page
  index_starCoopen: '/indexv2/openads',
  index_dataset: '/indexv2/configv4',
  index_starShow: '/indexv2/starShow',
  index_gsearch: '/gsearch',

  // study quiz
  subject_data: '/subject',
  subject_djstats: '/subject/djstats',
  subject_submit: '/subject/submit',

  // configuration and start-up
  tools_verlog: '/tools/verlog',
  tools_config: '/config',
  tools_airline: '/config/airline',
  tools_station: '/config/site',
  tools_websocks: '/config/websocks',
  tools_bootStrap: '/tools/bootStrap',

  // support-resource shop
  resource_index: '/resource/categoryv2',
  resource_dolist: '/resource',
  resource_items: '/resource/getitemsbyids',
  resource_classic: '/resource/classic',
  resource_detail: '/resource/detail',
  resource_config: '/resource/config',
  resource_reserve: '/resource/reserve',
  resource_batchs: '/resource/batchs',

  // orders of support resources
  order_prices: '/resource/order/prices',
  order_build: '/resource/order/build',

  // account, profile, orders and wallet
  user_unregister: '/user/index/unregister',
  user_snsunlink: '/user/snsunlink',
  user_snslink: '/user/index/nsnlink',
  user_basic: '/user/basicv2',
  user_wallet: '/user/wallet',
  user_editinfo: '/user/editinfo',
  user_order: '/user/order',
  user_order_user: '/user/order/user',
  user_oremark: '/user/order/remark',
  user_order_refunds: '/user/order/refunds',
  user_etfpay: '/user/order/etfpay',
  user_conpay: '/paycenter/conpay',
  user_orddetail: '/user/order/detail',
  user_myorder: '/user/order/myorder',
  user_paycertify: '/user/order/paycertify',
  user_orderattchs: '/user/order/setattchs',
  user_orderaddress: '/user/order/editaddress',
  user_orderdelete: '/user/order/delete',
  user_resetpwd: '/user/safe/resetpwd',
  user_updatepwd: '/user/safe/updatepwd',
  user_bindphone: '/user/safe/setphone',
  user_bindemail: '/user/safe/setemail',
  user_alipay: '/user/safe/alipay',
  user_setanswer: '/user/answer/setanswer',
  user_answerpwd: '/user/answer/resetpwd',
  user_register: '/user/register',
  user_coin_detail: '/user/coins/detailv2',
  user_level_logs: '/user/userlevel/logs',
  user_payreset: '/user/stats/payReset',

  // SMS codes
  safe_sendcode: '/user/safe/sendcode',
  safe_checkcode: '/user/safe/checkcode',

  // checks whether an account or nickname exists
  exists_account: '/user/exists/account',
  exists_nickname: '/user/exists/nickname',

  // uploads
  upfile_image: '/upfile/main',
  upfile_media: '/upfile/media',
  upfile_stream: '/upfile/stream',

  // fan stations
  site_stats: '/user/site/stats',
  site_certify: '/user/site/certify',
  site_subscrib: '/user/site/subscrib',
  site_mysubscribs: '/user/site/mysubscribs',
  site_editinfo: '/user/site/editinfo',
  site_query: '/user/site/query',
  site_swicher: '/user/site/swicher',

  // image captcha
  captcha_image: '/captcha/image',
  captcha_check: '/captcha/check',

  // sign-in
  signin_phone: '/signin/phone',
  signin_wxminiapp: '/signin/wxmic',
  signin_remote: '/signin/remote',

  // real-name and payout verification
  certify_idcard: '/user/certify/idcard',
  certify_payment: '/user/certify/payment',
  certify_zmattchs: '/user/certify/zmattchs',

  // site notices
  sitemsg_list: '/user/sitemsg',

  // funding projects
  idols_dolink: '/idols/mine/dolink',
  idols_list: '/idols/index',
  idols_pklist: '/idols/pkstats/dolist',
  idols_station: '/idols/index/station',
  idols_levelstats: '/idols/sitelevel/stats',
  idols_levellogs: '/idols/sitelevel/logs',
  idols_detail: '/idols/detail',
  idols_apply: '/idols/apply',
  idols_editinfo: '/idols/editinfo',
  idols_delete: '/idols/mine/delete',
  idols_joins: '/idols/join',
  idols_joincertify: '/idols/join/certify',
  idols_ranks: '/idols/join/rank',
  idols_stats: '/idols/join/buystats',
  idols_build: '/idols/join/build',
  idols_prepaid: '/idols/join/prepaid',
  idols_weibo: '/idols/weibo',
  idols_taskJoin: '/idols/dtask/join',
  idols_taskRank: '/idols/dtask/rank',
  idols_taskClaims: '/idols/dtask/dolist',
  idols_taskCheck: '/idols/dtask/check',
  idols_minestats: '/idols/stats/sitev2',
  idols_mine: '/idols/mine/main',
  idols_setprepaied: '/idols/mine/setprepaied',
  idols_dqueque: '/idols/mine/doqueue',
  idols_deposit: '/idols/deposit/dodeposit',
  idols_dopoists: '/idols/deposit/deposits',
  idols_resetdeposit: '/idols/deposit/resetdeposit',
  idols_depositcheck: '/idols/deposit/docheck',
  idols_depositinfo: '/idols/deposit',
  idols_salestats: '/idols/mine/sales',
  idols_isaddress: '/idols/mine/isaddress',
  idols_status: '/idols/mine/status',
  idols_orders: '/idols/refund/orders',
  idols_refund: '/idols/refund',
  idols_rejectrefund: '/idols/refund/reject',
  idols_applyrefund: '/idols/refund/apply',
  idols_cancelrefund: '/idols/refund/cancel',
  idols_projects: '/idols/payment/projects',

  // withdrawals to review
  deposit_waitcheck: '/idols/deposit/waitchecklist',

  // guarantee claims
  security_hcenter: '/idols/hcenter/security',

  // address book
  address_list: '/user/address/lists',
  address_default: '/user/address/setDefault',
  address_submit: '/user/address/submit',
  address_delete: '/user/address/delete',

  // help centre and tickets
  hcenter_category: '/hcenter/category',
  hcenter_articles: '/hcenter/articles',
  hcenter_article: '/hcenter/detail',
  hcenter_events: '/hcenter/event/dolist',
  hcenter_detail: '/hcenter/event/detail',
  hcenter_replys: '/hcenter/event/replys',
  hcenter_publish: '/hcenter/event/publish',
  hcenter_doreply: '/hcenter/event/doreply',
  hcenter_dostatus: '/hcenter/event/dostatus',
  hcenter_doreject: '/hcenter/event/reject',
  hcenter_donotify: '/hcenter/event/notify',

  // charity
  benefit_index: '/benefit/index',
  benefit_list: '/benefit/dolist',
  benefit_config: '/benefit/config',
  benefit_detail: '/benefit/detail',
  benefit_org: '/benefit/orgs',
  benefit_order: '/benefit/order/build',

  // market
  market_list: '/market',
  market_detail: '/market/detail',
  market_auction_stats: '/market/auction/stats',
  market_auction_minprice: '/market/auction/minprice',
  market_detailbasic: '/market/basic',
  market_apply: '/market/apply',
  market_reflush: '/market/reflush',
  market_build: '/market/mine/build',
  market_mines: '/market/mine',
  market_status: '/market/mine/status',
  market_sentSatus: '/market/mine/sentSatus',
  market_refundsDirect: '/market/mine/refundsDirect',
  market_logistics: '/market/mine/logistics',
  market_refunds: '/market/mine/refund',
  market_drawback: '/market/mine/drawback',
  market_cpgoods: '/market/index/cpgoods',
  market_cancelRefunds: '/market/mine/cancelRefunds',

  // used items sold for charity
  gymarket_list: '/activity/gymarket',
  gymarket_nsize: '/activity/gymarket/nsize',
  gymarket_stats: '/activity/gymarket/stats',

  // market questions
  iask_reply: '/market/iask',
  iask_list: '/market/iask/dolist',

  // custom merchandise
  custom_dospu: '/market/custom/dospu',
  custom_dosku: '/market/custom/dosku',
  custom_build: '/market/custom/build',

  // skills and tasks
  skill_dotask: '/skill/doTask',
  skill_domerchant: '/skill/doMerchant',
  skill_delservice: '/skill/delService',
  skill_flushservice: '/skill/reflushService',
  skill_flushtask: '/skill/reflushTask',
  skill_gettasks: '/skill/getTasks',
  skill_getservices: '/skill/getServices',
  skill_servicesv2: '/skill/getServicesv2',
  skill_taskdetail: '/skill/getTaskDetail',
  skill_taskbasic: '/skill/getTaskBasic',
  skill_srvbasic: '/skill/getServiceBasic',
  skill_srvdetail: '/skill/getServiceDetail',
  skill_srvdetailv2: '/skill/getServiceDetailv2',

  // conversations
  webim_touser: '/skill/webim/touser',
  webim_users: '/skill/webim/users',
  webim_immsgs: '/skill/webim/immsgs',
  webim_setim: '/skill/webim/setim',
  webim_timer: '/skill/webim/setmsgs',
  webim_chmsgs: '/skill/webim/chmsgs',
  webim_stats: '/skill/webim/stats',
  webim_idols: '/skill/webim/idols',
  webim_isnospeak: '/skill/webim/isnospeak',
  webim_nospeak: '/skill/webim/nospeak',

  // skills and tasks
  mines_tasks: '/skill/mines/tasks',

  // skill tasks
  task_mines: '/skill/task/mines',
  task_status: '/skill/task/status',
  task_grade: '/skill/task/grade',
  task_accept: '/skill/task/accept',
  task_candidate: '/skill/task/candidate',
  task_dotrade: '/skill/task/dotrade',
  task_doconfirm: '/skill/task/doconfirm',
  task_seroverpay: '/skill/task/overpay',
  task_orderbuild: '/skill/task/build',
  task_refunds: '/skill/task/refund',
  task_drawback: '/skill/task/drawback',

  // skill services
  service_mines: '/skill/service/mines',
  service_notify: '/skill/service/notify',
  service_status: '/skill/service/status',
  service_orderbuild: '/skill/service/build',

  // wallet ledger
  wallet_logger: '/skill/wallet/logger',
  wallet_dolist: '/skill/wallet/dolist',
  wallet_deposit: '/skill/wallet/deposit',

  // news posts
  news_list: '/news/post/dolist',
  news_detail: '/news/post/detail',
  news_docomment: '/news/comment/main',
  news_comments: '/news/comment/dolist',
  news_commentlike: '/news/comment/dolike',

  // goods station
  khsite_paybuild: '/market/kmall/build',
  khsite_orders: '/market/kmall/orders',
  khsite_doitems: '/market/kmall/doitems',
  khsite_upfile: '/market/kmall/upfile',
  khsite_notify: '/market/kmall/notify',
  khsite_remark: '/market/kmall/remark',
  khsite_logistics: '/market/kmall/logistics',

  // payments from project funds
  thirdpay_detail: '/thirdpay',
  thirdpay_resource: '/thirdpay/resource',
  thirdpay_benefit: '/thirdpay/benefit',
  thirdpay_custom: '/thirdpay/custom',

  // star communities and fan activity
  starv2_mediadelete: '/starv2/medias/dodelete',
  starv2_mediadetail: '/starv2/medias/detail',
  starv2_medialist: '/starv2/medias/dolist',
  starv2_mediapub: '/starv2/medias/domedia',
  starv2_likedolike: '/starv2/likes/dolike',
  starv2_tagsaddtags: '/starv2/tags/addtags',
  starv2_tagslist: '/starv2/tags/dotags',
  starv2_tagsdelete: '/starv2/tags/deltags',
  starv2_tagsmedias: '/starv2/tags/settags',
  starv2_commentpub: '/starv2/comments/docomment',
  starv2_commentlist: '/starv2/comments/dolist',
  starv2_commentdel: '/starv2/comments/dodelete',
  starv2_cmttdetail: '/starv2/comments/detail',
  starv2_idxconfig: '/starv2/index/config',
  starv2_idxwriter: '/starv2/index/writer',
  starv2_idxprofile: '/starv2/index/profile',
  starv2_idxrank: '/starv2/rank/dolist',
  starv2_dailygstats: '/starv2/daily/sgstats',
  starv2_dailysign: '/starv2/daily/sign',
  starv2_dailytasks: '/starv2/daily/tasks',
  starv2_dailyawards: '/starv2/daily/awards',
  starv2_dailysntip: '/starv2/daily/signtip',
  starv2_dailyadtask: '/starv2/daily/adtask',
  starv2_dailyhptask: '/starv2/daily/hptask',
  starv2_dofriends: '/starv2/mine/dofriends',
  starv2_myfriends: '/starv2/mine/myfriends',
  starv2_minestats: '/starv2/stats',
  starv2_minejoin: '/starv2/mine/join',
  starv2_minestars: '/starv2/mine/stars',
  starv2_mineisopen: '/starv2/mine/openstats',
  starv2_minefilter: '/starv2/mine/dofilter',
  starv2_download: '/starv2/mine/download',
  starv2_taskmytasks: '/starv2/task/mytasks',
  starv2_taskoptasks: '/starv2/task/optasks',
  starv2_taskdotasks: '/starv2/task/dotasks',
  starv2_taskranks: '/starv2/task/ranks',

  // stars
  star_lstars: '/starv2/index/lstars',
  star_star: '/starv2/index/star',
  star_addstar: '/starv2/index/addstar',

  // fan-station administrators and finance supervisors
  teamer_member: '/idols/teamer',
  teamer_finance: '/idols/teamer/finance',
  teamer_search: '/idols/teamer/search',
  teamer_member_add: '/idols/teamer/adduser',
  teamer_member_edit: '/idols/teamer/edituser',
  teamer_member_del: '/idols/teamer/deluser',
  teamer_member_log: '/idols/teamer/logger',
  teamer_safenotify: '/idols/teamer/isnotify',

  // ID-card and face verification
  tcface_startocr: '/tcface/startocr',
  tcface_startcheck: '/tcface/startcheck',
  tcface_result: '/tcface/result',

  // ledgers of fan stations
  bills_stats: '/idols/bills/stats',
  bills_state: '/idols/bills/setBillState',
  bills_list: '/idols/bills/listBill',
  bills_detail: '/idols/bills/billDetail',
  bills_edit: '/idols/bills/editBill',
  bills_delete: '/idols/bills/deleteBill',
  bills_editplus: '/idols/bills/editPlus',
  bills_editproject: '/idols/bills/editProject',
  bills_deleteproject: '/idols/bills/deleteProject',
  bills_users: '/idols/bills/prjUsers',
  bills_invite: '/idols/bills/inviteLink',
  bills_join: '/idols/bills/joinPrjUser',
  bills_deleteuser: '/idols/bills/deletePrjUser',
  bills_comment: '/idols/bills/pubComment',
  bills_comments: '/idols/bills/listComment',
  bills_deletecomment: '/idols/bills/deleteComment',
  bills_stations: '/idols/bills/stations',
  bills_piestats: '/idols/bills/pieStats',
  bills_linestats: '/idols/bills/lineStats',

  // star councils
  council_apply: '/idols/council/apply',
  council_apstatus: '/idols/council/apstatus',
  council_main: '/idols/council/main',
  council_events: '/idols/council/events',
  council_members: '/idols/council/members',
  council_sites: '/idols/council/sites',
  council_dtevent: '/idols/council/dtevent',

  // team battles
  pkgroup_setexpire: '/idols/pkgroup/setexpire',
  pkgroup_check: '/idols/pkgroup/pkgcheck',
  pkgroup_pkstats: '/idols/pkgroup/pkstats',
  pkgroup_pkdetail: '/idols/pkgroup/pkdetail',
  pkgroup_activity: '/idols/pkgroup/activity',
  pkgroup_myselfquit: '/idols/pkgroup/quitgroup',
  pkgroup_forcequit: '/idols/pkgroup/quitforce',

  // project auctions
  auction_stats: '/idols/auction/stats',
  auction_minprice: '/idols/auction/minprice',
  auction_build: '/idols/auction/build',

  // splash-screen projects
  coopen_reserve: '/coopen/reserve',
  coopen_check: '/coopen/check',
  coopen_setads: '/coopen/setads',
  coopen_joinStar: '/coopen/joinStar',

  // check-in projects
  daysign_dolist: '/idols/daysign/dolist',
  daysign_mine: '/idols/daysign/mine',
  daysign_build: '/idols/daysign/build',
  daysign_stats: '/idols/daysign/stats',

  // recommendations
  recomend_list: '/recomend',

  // charity
  gysite_top3: '/benefit/gysite/main',
  gysite_rank: '/benefit/gysite/dorank',
  gysite_users: '/benefit/gysite/douser',
  gysite_stars: '/benefit/gysite/postats',
  gysite_list: '/benefit/gysite/dolist',
  gysite_detail: '/benefit/gysite/dodetail',
  gysite_stats: '/benefit/gysite/dostats',
  gysite_certify: '/benefit/gysite/docertify',
  gysite_doprojects: '/benefit/gysite/doprojects',
  gysite_projects: '/benefit/gysite/projects',
  gysite_orgs: '/benefit/gysite/orgs',

  // official mall
  small_config: '/mall/index/config',
  small_shop: '/mall/index/shop',
  small_goods: '/mall/index/goods',
  small_detail: '/mall/index/detail',
  small_build: '/mall/index/build',
  small_buystats: '/mall/index/buystats',
  small_subscrib: '/mall/index/subscrib',
  small_mysubscribs: '/mall/index/mysubscribs',

  // wishing pool
  wishs_stats: '/wishs/stats',
  wishs_build: '/wishs/build',
  wishs_dosave: '/wishs/dosave',

  // pomelo sale
  farm_config: '/activity/helpFarmers/config',
  farm_stars: '/activity/helpFarmers/stars',
  farm_star: '/activity/helpFarmers/star',
  farm_staruser: '/activity/helpFarmers/starUser',
  farm_tuanlist: '/activity/helpFarmers/tuanList',
  farm_minetuans: '/activity/helpFarmers/mineTuans',
  farm_tuandetail: '/activity/helpFarmers/tuanDetail',
  farm_dotuan: '/activity/helpFarmers/dotuan',
  farm_build: '/activity/helpFarmers/build',
  farm_ships: '/activity/helpFarmers/ships',
  farm_doship: '/activity/helpFarmers/doship',
  farm_doshipedit: '/activity/helpFarmers/doShipEdit',

  // free orders from a payment provider
  alipay_order: '/activity/alipay/order',

  // food for stray pets
  petfood_main: '/activity/petfood/main',
  petfood_rank: '/activity/petfood/rank',
  petfood_urank: '/activity/petfood/urank',
  petfood_build: '/activity/petfood/build',

  // pet adoption
  pets_site: '/activity/gongyi/pets/dolist',
  pets_detail: '/activity/gongyi/pets/detail',
  pets_list: '/activity/gongyi/pets/donation',
  pets_build: '/activity/gongyi/pets/build',

  // buying coins
  payment_config: '/payment/config',
  payment_build: '/payment/build',

  // coin plaza
  square_index_main: '/square/index/main',
  square_index_listCash: '/square/index/listCash',
  square_index_cashDetail: '/square/index/cashDetail',
  square_index_doCash: '/square/index/doCash',
  square_index_doShake: '/square/index/doShake',
  square_acts_listActs: '/square/acts/listActs',
  square_acts_detail: '/square/acts/detail',
  square_acts_joinUser: '/square/acts/joinUser',
  square_acts_auctionStats: '/square/acts/auctionStats',
  square_acts_minPrice: '/square/acts/minPrice',
  square_acts_doAuction: '/square/acts/doAuction',
  square_acts_doLottery: '/square/acts/doLottery',
  square_mine_vcards: '/square/mine/vcards',
  square_mine_unUseCards: '/square/mine/unUseCards',
  square_mine_setVcardShip: '/square/mine/setVcardShip',
  square_vcard_apply: '/square/vcard/apply',
  square_vcard_nsize: '/square/vcard/nsize',
  square_vcard_stats: '/square/vcard/stats',
  square_vcard_mine: '/square/vcard/mine',
  square_vcard_snitem: '/square/vcard/snitem',
  square_vcard_doship: '/square/vcard/doship',

  // predictions about talent shows
  guess_subject: '/activity/guess/subject',
  guess_barrage: '/activity/guess/barrage',
  guess_main: '/activity/guess/main',
  guess_stars: '/activity/guess/stars',
  guess_title: '/activity/guess/title',
  guess_stats: '/activity/guess/stats',
  guess_myjoin: '/activity/guess/myjoin',

  // statistics of stars and albums
  starshow_main: '/activity/stars',
  starshow_detail: '/activity/stars/detail',
  starshow_groupby: '/activity/stars/groupby',
  starshow_stats: '/activity/stars/stats',
  starshow_sites: '/activity/stars/sites',
  starshow_monthly: '/activity/stars/monthly',
  starshow_rank: '/activity/stars/rank',
  album_list: '/activity/zhuanji',
  album_stats: '/activity/zhuanji/stats',

  // anonymous community
  topic_list: '/activity/topic',
  topic_detail: '/activity/topic/detail',
  topic_replys: '/activity/topic/replys',
  topic_reply: '/activity/topic/doreply',
  anonymous_rnduser: '/starv2/anonymous/rnduser',
  anonymous_setuser: '/starv2/anonymous/setuser',
  anonymous_dolist: '/starv2/anonymous/dolist',
  anonymous_detail: '/starv2/anonymous/detail',
  anonymous_dopost: '/starv2/anonymous/dopost',
  anonymous_dodelete: '/starv2/anonymous/dodelete',
  reply_dolist: '/starv2/reply/dolist',
  reply_docomment: '/starv2/reply/docomment',
  reply_dolike: '/starv2/reply/dolike',
} as const

declare module '@/platform/storage' {
  interface Stored {
    dzFirstOpen: 1
  }
}

/** Keys of local storage. `clearCache` removes most of them. */
export const Storage = {
  /** Last SMS code that the user verified: {`scode`, `etime` (seconds, with fraction)}. */
  onScode: 'dzScode',
  /** Chat partner and subject for the chat page: {`userid`, `touser`, `reftype`, `refid`, `goods`}. */
  onChatUser: 'dzChat',
  /** 1 after the user closed the patrol-review guide. */
  onFirstAudit: 'dzFirstAudit',
  /** Topic chosen on the topic page: {`id`, `name`}. */
  onTopicName: 'dzTopicName',
  /** 1 after the start page was shown for the first time. */
  onFirstOpen: 'dzFirstOpen',
  /** Support-resource cart, a list of entries. */
  onShopping: 'dzShopping',
  /** Entries of the support-resource cart at checkout: {`list`, `price`}. */
  onPay: 'dzPay',
  /** Basket of a funding-project purchase: {`id`, `items`, `price`}. */
  onIdolsPay: 'dzIdolsPay',
  /** Privacy codes that the user entered, by project id. */
  onIdolsCryptcode: 'dzIdolsCryptcode',
  /** Entries that stay in the support-resource cart during checkout. */
  onPaySurplus: 'dzPaySurplus',
  /** Custom-merchandise cart. */
  onMKShopping: 'dzMKShopping',
  /** Id of the user who owns both carts. */
  onCartOwner: 'dzCartOwner',
  /** Entries of the custom-merchandise cart at checkout: {`list`, `price`}. */
  onMKPay: 'dzMKPay',
  /** Entries that stay in the custom-merchandise cart during checkout. */
  onMKPaySurplus: 'dzMKPaySurplus',
  /** Donation for the charity payment page: {`items`, `star`, `vcardid`, `anonymous`, `email` or `address`}. */
  onGYPay: 'dzGYPay',
  /** Days chosen on a calendar. */
  onSelectDay: 'dzSelectDay',
  /** Day on which the user's support for a star was last recalculated, by star id. */
  onPayReset: 'payReset',
  /** Star chosen in the star picker. */
  onSelectStar: 'dzSelectStar',
  /** Star chosen for the project chat room. */
  onSelectStar2: 'dzSelectStar2',
  /** Star that was last chosen for a form. */
  onLastStar: 'dzLastStar',
  /** Client id for push messages. */
  onCliPushID: 'tlCliPushID',
  /** Version item `vitem` of the last start-up report. */
  onApVersion: 'tlApVersion',
  /** Record `nver` of a newer version, from the last start-up report in which it had a `url`. */
  apApVersion: 'tlSPVersion',
  /** Day for which the user has turned off the question before a draw or a bid. */
  onHintDraw: 'ishint_draw',
  onHintAuction: 'ishint_auction',
  /** `vercode` of the version whose update popup was last closed. */
  onApNearVer: 'tlApNearVer',
} as const
