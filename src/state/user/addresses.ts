import { APIPATH } from '@/libs/config'
import { BUSY, clone, submit, write } from '@/libs/core'
import type { PagingArgs } from '../defineModule'
import { definePart } from '../part'
import type { Address } from '../userRecord'

declare module '@/platform/events' {
  interface AppEvents {
    /** The user has chosen an address in the address book, possibly the default one. */
    onAddressPicked: Address
  }
}

/** Address book. Its writes show the reason if the service refuses, and return whether they succeeded. */
export const addresses = definePart(
  () => ({
    address: [] as Address[],
    /** Address for the current order. It overrides the default address. */
    picked: null as Address | null,
  }),
  {
    loadAddress(args: PagingArgs = {}) {
      return this.loadRows('address', APIPATH.address_list, args, {
        // Old addresses may have no region, which arrives as 0.
        shape: (row: Address) => ({
          ...row,
          citykey: String(row.citykey) === '0' ? '' : row.citykey,
        }),
      })
    },

    /** Returns a copy of an address for editing. */
    async findAddress(id: number): Promise<Address | undefined> {
      const find = () => this.address.find((row) => row.id === id)
      if (!find()) await this.loadAddress({ limit: -1 })
      return clone(find())
    },

    /** Returns the address for the next order. */
    defaultAddress(): Address | null {
      return (
        this.picked ?? this.address.find((row) => row.isdefault === 1) ?? this.address[0] ?? null
      )
    },

    /** Makes sure that there is an address for an order. Returns the obstacle if there is none. */
    async needAddress(): Promise<string | undefined> {
      // A new address may be in the list before the others have been loaded.
      if (this.paging('address').loaded && this.defaultAddress()) return undefined
      if ((await this.loadAddress({ limit: 30 })) === false) return BUSY
      return this.defaultAddress() ? undefined : '请添加收货地址'
    },

    /**
     * Reloads the addresses after a refused order, because the user may have deleted the chosen one on another phone.
     */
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

    /** Marks the new default address. It also applies to the current order. */
    resetDefault({ id }: { id: number }) {
      this.picked = null
      this.address = this.address.map((row) => ({ ...row, isdefault: row.id === id ? 1 : 0 }))
    },

    /** Sets the address for the current order. Null returns to the default address. */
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
