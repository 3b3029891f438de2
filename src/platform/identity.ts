import { canvasOf } from './canvas'
import { providersOf, readIdentity, simulate, type Capability, type Sheet } from './simulator'

/** 1 is the front of an ID card, 2 its back. */
export type CardSide = 1 | 2

/** Text and picture of one side of an ID card. */
export interface CardFields {
  cardNum: string
  idcard: string
  name: string
  sex: string
  nation: string
  birth: string
  address: string
  frontClarity: string
  frontFullImg: string
  validDate: string
  authority: string
  backFullImg: string
}

export interface FaceFields {
  /** Similarity of the face and the card's photo: a decimal number from 0 to 100. */
  similarity: string
  liveRate: string
  /** Photo of the face as Base64 JPEG data. */
  userImageString: string
}

/** Result of the plug-ins for ID cards and faces. `scene` names the outcome. */
export interface PluginResult<Fields> {
  scene: string
  /** After a failure, `desc` has the reason. */
  res: Partial<Fields> & { desc?: string }
}

/** Data from the service that starts a plug-in. */
export interface StartData {
  /** Identifies the verification to the provider. */
  key: string
}

/** Returns one of the app's own pictures as JPEG data. */
const photo = async (path: string) => (await canvasOf(path)).toDataURL('image/jpeg')

const failed = (desc?: string) => ({ scene: 'failed', res: { desc } })

/** Opens the camera and returns what it recognises. */
async function take<Fields>(
  capability: Capability,
  sheet: Sheet,
  success: string,
  read: () => Promise<PluginResult<Fields>['res']>,
): Promise<PluginResult<Fields> | ReturnType<typeof failed>> {
  try {
    if (!(await providersOf(capability)).length) return failed('当前手机不支持该功能')
    const outcome = await simulate(sheet)
    if (outcome === 'cancelled') return failed('您已取消操作')
    return outcome === 'done' ? { scene: success, res: await read() } : failed('识别失败,请重试')
  } catch {
    return failed()
  }
}

const SIDES = {
  1: { text: '拍摄身份证正面', part: 'front', field: 'frontFullImg', picture: 'positive.png' },
  2: { text: '拍摄身份证反面', part: 'back', field: 'backFullImg', picture: 'otherside.png' },
} as const

/** Reads one side of an ID card. */
export function recognizeCard(
  start: StartData & { config: { SDKType: CardSide } },
): Promise<PluginResult<CardFields>> {
  const { text, part, field, picture } = SIDES[start.config.SDKType]
  const sheet = { title: '身份证识别', text }
  return take<CardFields>('ocr', sheet, 'recognize_callback_success', async () => ({
    ...(await readIdentity<Partial<CardFields>>(start.key, part)),
    [field]: await photo(`/static/image/${picture}`),
  }))
}

/** Compares the user's face with their ID card. */
export function checkFace(
  start: StartData & { sdkConfig: object },
): Promise<PluginResult<FaceFields>> {
  const sheet = { title: '人脸核身', text: '请正对屏幕,眨一眨眼' }
  return take<FaceFields>('face', sheet, 'wb_face_callback_verify_result', async () => {
    const [, userImageString] = (await photo('/static/image/whole.png')).split(',')
    return { ...(await readIdentity<Partial<FaceFields>>(start.key, 'face')), userImageString }
  })
}
