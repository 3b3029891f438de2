import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import { onEvent } from '@/platform/events'
import {
  Loads,
  type Paging,
  type PagingArgs,
  type Place,
  type RecordOptions,
  type RowList,
  type RowOptions,
  type Rows,
  type State,
} from './loads'

export type { Paging, PagingArgs } from './loads'

/** Place of a list in the state: a key (`'orders'`), or a key and the name of a list inside it (`['rank', 7]`). */
type RowPlace<S> = {
  [Key in keyof S & string]: S[Key] extends unknown[] | null
    ? Key
    : S[Key] extends Record<keyof S[Key], unknown[]>
      ? readonly [Key, keyof S[Key] & (string | number)]
      : never
}[keyof S & string]

type Item<List> = List extends (infer Row extends object)[] | null ? Row : never
type RowAt<S, At> = At extends readonly [infer Key extends keyof S, infer Name]
  ? Item<S[Key][Name & keyof S[Key]]>
  : Item<S[At & keyof S]>

/** Actions that every module has. */
export interface Module<S> {
  /** Replaces the keys that the record contains. */
  initSet(record: Partial<S>): void
  /** Appends each list of the record to the list of the same name. */
  loadMore(record: Partial<S>): void
  /**
   * Loads rows. A first page replaces the rows, a further page is appended. Only the newest request for a first page
   * counts, and only one further page loads at a time. Returns the number of rows that arrived, also of
   * those that the list already had, or false.
   */
  loadRows<const At extends RowPlace<S>>(
    place: At,
    path: string,
    args?: PagingArgs & object,
    options?: RowOptions<RowAt<S, At>>,
  ): Promise<number | false>
  /** Returns a list for `<RefreshList :of>`: the rows with the action that loads them. */
  listOf<const At extends RowPlace<S>, Args extends PagingArgs>(
    place: At,
    load: (args: Args) => Promise<unknown>,
  ): RowList<RowAt<S, At>, Args>
  /**
   * Loads one record into the state. It is null until it has loaded, and stays during a reload. Only the newest request
   * counts. Returns whether it succeeded.
   */
  loadRecord<Key extends keyof S & string>(
    key: Key,
    path: string,
    args?: object,
    options?: RecordOptions<NonNullable<S[Key]>>,
  ): Promise<boolean>
  /** Returns the load state of a list. */
  paging(place: RowPlace<S>): Paging
}

interface Options<S> {
  /** Keys with the same data for all users, or `'all'`. The other keys are reset when the user signs out. */
  shared?: readonly (keyof S & string)[] | 'all'
}

/**
 * Defines a state module from its initial state and its actions, and adds the actions of `Module`. The app uses one
 * instance of each module.
 */
export function defineModule<S extends object, A extends object>(
  name: string,
  state: () => S,
  actions: A & ThisType<A & S & Module<S>>,
  { shared = [] }: Options<S> = {},
): () => S & A & Module<S> {
  const instances = new WeakMap<object, Loads>()

  function loadsOf(store: object): Loads {
    // With the developer tools, `this` is a proxy of the store inside an action.
    let loads = instances.get(toRaw(store))
    if (!loads) {
      loads = new Loads(store as State)
      instances.set(toRaw(store), loads)
      onEvent('onUserOffline', () => {
        if (shared === 'all') return
        const first = state()
        const own = (Object.keys(first) as (keyof S & string)[]).filter(
          (key) => !shared.includes(key),
        )
        for (const key of own) {
          ;(store as S)[key] = first[key]
          loads!.forget(key)
        }
      })
    }
    return loads
  }

  const useStore = defineStore(name, {
    state: state as () => State,
    actions: {
      initSet(record: State) {
        Object.assign(this, record)
      },
      loadMore(this: State, record: State) {
        for (const [key, rows] of Object.entries(record)) {
          this[key] = [...((this[key] as unknown[] | null) ?? []), ...(rows as unknown[])]
        }
      },
      loadRows(place: Place, ...args: Parameters<Rows['load']>) {
        return loadsOf(this)
          .rows(place)
          .load(...args)
      },
      listOf(place: Place, load: RowList<object, object>['load']) {
        return loadsOf(this).rows(place).list(load)
      },
      loadRecord(...args: Parameters<Loads['record']>) {
        return loadsOf(this).record(...args)
      },
      paging(place: Place) {
        return loadsOf(this).rows(place).paging
      },
      ...actions,
    } as Record<string, () => unknown>,
  })

  return () => {
    const store = useStore() as unknown as S & A & Module<S>
    loadsOf(store)
    return store
  }
}
