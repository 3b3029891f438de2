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

/** A key that has rows, or a key and the name of a list inside it: `'orders'`, `['rank', 7]`. */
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

/** What every module can do. */
export interface Module<S> {
  /** Each key of the record replaces the key of the same name. */
  initSet(record: Partial<S>): void
  /** Each list of the record goes behind the list of the same name. */
  loadMore(record: Partial<S>): void
  /**
   * Loads rows: a first page replaces, a further page is appended. The newest first page wins, and
   * one further page loads at a time. Gives the number of rows that came, or false.
   */
  loadRows<const At extends RowPlace<S>>(
    place: At,
    path: string,
    args?: PagingArgs & object,
    options?: RowOptions<RowAt<S, At>>,
  ): Promise<number | false>
  /** A list for `<RefreshList :of>`: the rows, and the action that loads them. */
  listOf<const At extends RowPlace<S>, Args extends PagingArgs>(
    place: At,
    load: (args: Args) => Promise<unknown>,
  ): RowList<RowAt<S, At>, Args>
  /**
   * Loads one record. The key is null while it loads, and only the record asked for last is kept.
   * Gives whether it came.
   */
  loadRecord<Key extends keyof S & string>(
    key: Key,
    path: string,
    args?: object,
    options?: RecordOptions<NonNullable<S[Key]>>,
  ): Promise<boolean>
  /** What is known about the rows under a key. */
  paging(place: RowPlace<S>): Paging
}

interface Options<S> {
  /** Keys that say the same to everybody, or all. The others are emptied when the user has gone. */
  shared?: readonly (keyof S & string)[] | 'all'
}

/**
 * Defines a state module: its first state and its actions, beside what every module can do. One
 * instance serves the whole app; modules never call one another.
 */
export function defineModule<S extends object, A extends object>(
  name: string,
  state: () => S,
  actions: A & ThisType<A & S & Module<S>>,
  { shared = [] }: Options<S> = {},
): () => S & A & Module<S> {
  const instances = new WeakMap<object, Loads>()

  function loadsOf(store: object): Loads {
    // With the developer tools, an action's `this` is a proxy of the store.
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
