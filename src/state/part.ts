import type { Module } from './defineModule'

/** Part of a large state module: the state and the actions for one subject. */
interface Part<S extends object, A extends object> {
  state: () => S
  actions: A
}

/**
 * Defines a part of a state module in its own file. Screens only use the whole module, which combines its parts: see
 * `userSrv.ts`. A part that depends on another one passes it as the last argument.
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
