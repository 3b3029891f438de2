/** A star in whose name fans buy or donate. */
export interface NamedStar {
  star: string
  avatar: string
}

/** Names the star of a record. The service sends nothing about a star that was deleted since. */
export const withStar = <Item extends { star?: NamedStar }>(item: Item) => ({
  ...item,
  star: item.star ?? { star: '明星', avatar: '' },
})
