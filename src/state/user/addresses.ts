import { APIPATH } from '@/libs/config'
import { BUSY, clone, submit, write } from '@/libs/core'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import type { Address } from '../userRecord'

declare module '@/platform/events' {
  interface AppEvents {
    /** Somebody has chosen an address in the book, be it the default one. The page that asked takes it. */
    onAddressPicked: Address
  }
}

/** The address book. Its writes show why the service refuses, and give whether they were made. */
export const addresses = definePart(
  () => ({
    address: [] as Address[],
    /** Takes the place of the default address for the order that is being made. */
    picked: null as Address | null,
  }),
  {
    loadAddress(args: PagingArgs = {}) {
      return this.loadRows('address', APIPATH.address_list, args)
    },

    /** An address to be changed. */
    async findAddress(id: number): Promise<Address | undefined> {
      const find = () => this.address.find((row) => row.id === id)
      if (!find()) await this.loadAddress({ limit: -1 })
      return clone(find())
    },

    /** Where the next order goes. */
    defaultAddress(): Address | null {
      return (
        this.picked ??
        this.address.find((row) => Number(row.isdefault) === 1) ??
        this.address[0] ??
        null
      )
    },

    /** Has the book loaded for an order, and tells what keeps it from going anywhere. */
    async needAddress(): Promise<string | undefined> {
      // An address that was added just now may stand there alone, before the others have come.
      if (this.paging('address').loaded && this.defaultAddress()) return undefined
      if ((await this.loadAddress({ limit: 30 })) === false) return BUSY
      return this.defaultAddress() ? undefined : '请添加收货地址'
    },

    /** An order was refused: on another phone the user may have deleted the address that it was to go to. */
    async recheckAddress() {
      if (!this.paging('address').loaded) return
      if ((await this.loadAddress({ limit: 30 })) === false) return
      if (this.picked) this.picked = (await this.findAddress(this.picked.id)) ?? null
    },

    async addressSetDefault({ id }: { id: number }): Promise<boolean> {
      const from = this.defaultAddress()?.id
      const done = await write(APIPATH.address_default, { id }, { from })
      if (done) this.resetDefault({ id })
      return done
    },

    async addressSubmit(address: Partial<Address>): Promise<boolean> {
      const reply = await submit<{ data: Address }>(APIPATH.address_submit, address)
      if (!reply) return false
      if (address.id) this.resetAddress(reply.data)
      else this.loadMore({ address: [reply.data] })
      if (address.isdefault) this.resetDefault(reply.data)
      return true
    },

    async addressDelete({ id }: { id: number }): Promise<boolean> {
      const done = await write(APIPATH.address_delete, { id })
      if (done) this.deleteAddress({ id })
      return done
    },

    /** Whoever has just made one the default wants it for this order, too. */
    resetDefault({ id }: { id: number }) {
      this.picked = null
      this.address = this.address.map((row) => ({ ...row, isdefault: row.id === id ? 1 : 0 }))
    },

    /** With null the default address counts again. */
    pickAddress(picked: Address | null) {
      this.picked = picked
    },

    resetAddress(address: Address) {
      this.address = this.address.map((row) => (row.id === address.id ? address : row))
      if (this.picked?.id === address.id) this.picked = address
    },

    deleteAddress({ id }: { id: number }) {
      this.address = this.address.filter((row) => row.id !== id)
      if (this.picked?.id === id) this.picked = null
    },
  },
)
