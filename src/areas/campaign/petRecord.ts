/** Pets of rescue stations. Fans sponsor them with food, or adopt them. */

export const [SPONSOR, ADOPT] = [1, 2] as const

export const FEMALE = 2

export interface PetRow {
  id: number
  name: string
  age: string
  sex: number
  avatar: string
  remark: string
  /** 1 when the pet has been adopted. */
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
  /** The organisation that cares for the pet, and its id (`siteid`). */
  orgs?: { icon: string; name: string; desc: string }
  siteid: number
  desc: string
  thumbs: string[]
  /** 1 when staff have approved the pet. */
  ischeck: number
  /** Deposit for an adoption. */
  lprice: number
  foodid: number
  foods: { icon: string; items: PetFood[] }
  sharetitle: string
  sharelink: string
  sharetext: string
}

/** A donation for a pet. */
export interface PetDonation {
  userid: number
  user: { nick: string; avatar: string }
  amount: number
}

export const ADOPTED = '已被领养,暂时不接受救助哟.'

/** Returns whether the pet can't be helped, because it has been adopted or isn't approved yet. */
export const isClosed = ({ status, ischeck }: Pick<Pet, 'status' | 'ischeck'>) =>
  !!status || ischeck !== 1
