import { Hono } from 'hono'
import { isServiceLink } from '@/libs/core/addresses'
import { webPage, type Section } from './webPage'

/** The service's website: the terms of use and the redirects to the app. */

const company: string = import.meta.env.VITE_COMPANY

export const terms: Section[] = [
  [
    '一、协议的范围',
    `本协议由您与${company}(以下简称“平台”)订立。注册或使用 Zelvo 即表示您同意本协议。`,
  ],
  [
    '二、账号',
    '请使用本人的手机号注册，并妥善保管密码。账号仅限本人使用，不得出借、出租或转让。您可以随时在“账号与安全”中注销账号。',
  ],
  [
    '三、社区规范',
    '请友善交流，不发布违法、侵权、虚假或骚扰他人的内容。违反规范的内容会被移除，情节严重的账号会被停用。',
  ],
  [
    '四、应援与交易',
    '应援项目由粉丝站发起，经费的收支向支持者公开。二手交易由买卖双方达成，平台提供担保，确认收货后向卖家结算。',
  ],
  [
    '五、Kiv币',
    'Kiv币仅可在平台内使用，不能兑换为现金。充值前请确认数量，充值后不支持退款，法律另有规定的除外。',
  ],
  ['六、未成年人', '未满 18 周岁的用户请在监护人陪同下阅读本协议，并在监护人同意后使用付费功能。'],
  [
    '七、协议的修改',
    '协议有重要修改时，平台会提前在应用内公示。继续使用即表示您同意修改后的协议。',
  ],
]

export const privacy: Section[] = [
  ['一、我们收集什么', '注册时收集手机号、昵称;登录时收集设备型号和系统版本，用于保护账号安全。'],
  [
    '二、敏感信息',
    '实名认证需要您的身份证信息和人脸照片，仅用于核验身份。没有您的同意，我们不会用于其他目的。',
  ],
  ['三、设备权限', '相机、相册和位置只在您使用相应功能时申请。拒绝授权不影响其他功能。'],
  [
    '四、与他人共享',
    '付款、短信和第三方登录由相应的服务商处理，我们只向其提供完成服务所必需的信息，不出售您的个人信息。',
  ],
  [
    '五、保存与删除',
    '信息保存在中国境内。注销账号后，我们会删除您的个人信息，法律要求保留的除外。',
  ],
  ['六、您的权利', '您可以在“我的”中查看和更正个人资料，也可以通过帮助中心联系我们。'],
]

const page = (title: string, sections: Section[]) => webPage(title, company, sections)

export const agreements = new Hono()
  .get('/m/protocal.html', (context) => context.html(page('用户服务协议', terms)))
  .get('/m/privacy.html', (context) => context.html(page('隐私政策', privacy)))
  // Invitations link to this address.
  .get('/gwsite', ({ redirect }) => redirect('/'))
  // The app opens pages of the website through this address. The remote service also signs the user in there.
  .get('/appmd', ({ req, redirect, notFound }) => {
    const link = req.query('sp') ?? ''
    return isServiceLink(link) ? redirect(link) : notFound()
  })
