/*
 * Supplies the sample pets and the food that can be given to them. A pet refers to its food by
 * foodid, the key of the food table, so the items are written once per species. The pets are built
 * anew from compact rows on each call.
 */
import { FEMALE, type Pet } from '@/areas/campaign/petRecord'
import { art } from '../../core/db'

/** Sample pets and their food. */

const MALE = 1
const [CATS, DOGS] = [1, 2]

/**
 * The keys are the numbers that the rows of PETS carry as foodid.
 */
export const foods: Record<number, Pet['foods']> = {
  [CATS]: {
    icon: art('canned-food'),
    items: [
      { name: '猫粮', price: 10, desc: '一份 500 克，成年猫能吃一周' },
      { name: '罐头', price: 15.5, desc: '一份三罐，给正在恢复的身体' },
      { name: '猫砂', price: 12, desc: '一份 2.5 千克' },
    ],
  },
  [DOGS]: {
    icon: art('meat-on-bone'),
    items: [
      { name: '狗粮', price: 18, desc: '一份 1 千克，中型犬能吃四天' },
      { name: '磨牙棒', price: 9.9, desc: '一份十根' },
    ],
  },
}

/**
 * Leaves out foods, which has to be looked up by foodid.
 */
export type StoredPet = Pick<
  Pet,
  'id' | 'name' | 'species' | 'sex' | 'age' | 'avatar' | 'remark' | 'desc' | 'lprice' | 'foodid'
>

const PETS = [
  ['橘子', '橘猫', FEMALE, '1岁', 'cat', CATS, '在菜市场长大，见人就翻肚皮。'],
  ['煤球', '黑猫', MALE, '3岁', 'black-cat', CATS, '安静，喜欢趴在打印机上。'],
  ['阿福', '中华田园犬', MALE, '2岁', 'dog', DOGS, '会自己叼着牵引绳等门。'],
  ['泡芙', '贵宾犬', FEMALE, '5岁', 'poodle', DOGS, '右耳听不见，但看得懂手势。'],
  [
    '云朵',
    '布偶猫',
    FEMALE,
    '8个月',
    'smiling-cat-with-heart-eyes',
    CATS,
    '胆子小，给一根猫条就熟了。',
  ],
  ['小虎', '狸花猫', MALE, '6个月', 'cat-face', CATS, '精力旺盛，适合家里有玩伴的你。'],
  ['年糕', '拉布拉多', MALE, '7岁', 'guide-dog', DOGS, '退役的工作犬，走路很慢，陪伴很久。'],
  ['豆包', '三花猫', FEMALE, '2岁', 'grinning-cat', CATS, '从桥洞里救出来的，现在体重八斤。'],
  ['旺仔', '柯基', MALE, '4岁', 'dog-face', DOGS, '腿短，心大，什么都吃。'],
  ['奶盖', '金毛', FEMALE, '3岁', 'service-dog', DOGS, '什么人都喜欢，最喜欢会扔球的。'],
] as const

/**
 * Ids follow the position, from 1 to 10, so a row inserted in the middle renumbers the pets after
 * it. The remark is used twice, plain and as the first paragraph of desc. A dog gets an lprice of
 * 300, a cat 200.
 */
export const samplePets = (): StoredPet[] =>
  PETS.map(([name, species, sex, age, emoji, foodid, remark], index) => ({
    id: index + 1,
    name,
    species,
    sex,
    age,
    remark,
    foodid,
    avatar: art(emoji),
    desc: `<p>${remark}</p><p>已驱虫、已接种疫苗。救助站希望你：有稳定的住所，愿意接受回访，不离不弃。</p>`,
    lprice: foodid === DOGS ? 300 : 200,
  }))
