import { Hono } from 'hono'

/** Plain pages and files that a browser opens by their address. Each area adds its own. */
export const pages = new Hono()
