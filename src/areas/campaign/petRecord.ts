/** Pets of rescue stations that wait for a home. Fans sponsor them with food, or adopt them. */

export const [SPONSOR, ADOPT] = [1, 2] as const

export const FEMALE = 2

export interface PetRow {
  id: number
  name: string
  age: string
  sex: number
  avatar: string
  remark: string
  /** 1 when it has a home. */
  status: number
}

export interface PetFood {
  name: string
  price: number
  desc: string
}

export interface Pet extends PetRow {
  species: string
  ads: string
  /** Who looks after it, and the id of that organisation. */
  orgs: { icon: string; name: string; desc: string } | null
  siteid: number
  desc: string
  thumbs: string[]
  /** 1 once staff have let it in. */
  ischeck: number
  /** The deposit of who adopts it. */
  lprice: number
  foodid: number
  foods: { icon: string; items: PetFood[] }
  sharetitle: string
  sharelink: string
  sharetext: string
}

/** What somebody gave for a pet. */
export interface PetDonation {
  userid: number
  user: { nick: string; avatar: string }
  amount: number
}

export const ADOPTED = '已被领养,暂时不接受救助哟.'

/** Nobody can help it any more, or not yet. */
export const isClosed = ({ status, ischeck }: Pick<Pet, 'status' | 'ischeck'>) =>
  !!status || ischeck !== 1
