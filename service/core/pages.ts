import { Hono } from 'hono'

/** Pages and files that a browser opens by address. Each area adds its own. */
export const pages = new Hono()
