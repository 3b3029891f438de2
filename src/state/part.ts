import type { Module } from './defineModule'

/** One subject of a state module that has many: its keys, and what is done with them. */
interface Part<S extends object, A extends object> {
  state: () => S
  actions: A
}

/**
 * Defines a part of a module, in a file of its own. Screens know the module alone, which puts its parts
 * together: `userSrv.ts` shows how. A part that uses another one names it as `uses`.
 */
export const definePart = <
  S extends object,
  A extends object,
  UsedState extends object = object,
  UsedActions extends object = object,
>(
  state: () => S,
  actions: A & ThisType<A & S & UsedActions & UsedState & Module<S & UsedState>>,
  _uses?: Part<UsedState, UsedActions>,
): Part<S, A> => ({ state, actions })
