import { plainText } from '@/libs/plainText'
import { given, type Rule } from '@/libs/validator'
import { THING, type ItemForm, type PlazaItem } from '@/state/squareRecord'

/** Form of an item that a fan station offers to its fans. */

export const NO_TAG = -1

export const newItem = (starid = 0): ItemForm => ({
  id: 0,
  name: '',
  desc: '',
  icon: '',
  thumbs: [],
  cashcoins: '',
  lscore: '',
  ulimit: '',
  climit: '',
  csize: '',
  ostype: THING,
  tagid: NO_TAG,
  starid,
})

/** Returns the form of an existing item. Its pictures keep their stored paths. */
export function formOf(item: PlazaItem): ItemForm {
  const { id, name, desc, icon, cashcoins, lscore, ulimit, climit, csize, ostype, tagid } = item
  const { starid, attchs, edits } = item
  return {
    id,
    name,
    desc: plainText(desc),
    icon,
    cashcoins,
    lscore,
    ulimit,
    climit,
    csize,
    ostype,
    tagid,
    starid,
    edits,
    thumbs: [...(attchs?.thumbs ?? [])],
  }
}

export const itemRules: Rule<keyof ItemForm>[] = [
  given('icon', '请上传物品宣传图'),
  given('name', '请填写物品名称'),
  given('desc', '请填物品描述信息'),
  given('cashcoins', '请输入兑换物品所属的Kiv币'),
  given('lscore', '请输入“真爱值”下限'),
  given('csize', '请填物品库存数量'),
]
