import { readdirSync } from 'node:fs'
import { defineConfig } from 'eslint/config'
import vue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'

/** Browser globals. Only `src/platform` may use them. */
const phone = [
  'window',
  'document',
  'navigator',
  'location',
  'history',
  'screen',
  'localStorage',
  'sessionStorage',
  'fetch',
  'WebSocket',
  'XMLHttpRequest',
  'Image',
  'caches',
  'indexedDB',
  'alert',
  'confirm',
  'open',
]

/** Navigation functions that don't check whether the user is still on the page. */
const ways = {
  regex: '^@/platform/pages$',
  importNames: ['openPage', 'replacePage', 'switchTab', 'goBack'],
  message:
    'Navigate with `open`, `replace` and `leave` of usePage(): they only act while their page is in front.',
}

/** Imports only go in one direction: pages, areas, components, state, libs, platform. */
const layer = (folder, closed, ...more) => ({
  files: [`src/${folder}/**/*.{ts,vue}`],
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-globals': ['error', ...phone],
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: closed.map((name) => `@/${name}/**`),
            allowTypeImports: true,
            message: `${folder} must not depend on ${closed.join(', ')}.`,
          },
          ...more,
        ],
      },
    ],
  },
})

const CALLS = 'ask|call|submit|write|placeOrder|httpRequest|useRows|loadRows|loadRecord'

const SPREAD_LITERAL = {
  selector: 'ObjectExpression > SpreadElement > ObjectExpression',
  message: 'Write normal properties: types check these completely.',
}

const LATE_POPUP =
  'After an `await` another popup may be open: close with the `close` of its event, and open with `showPopIfClear`.'

/** Reports calls from async code to a function that uses `showPop`: another popup may be open by then. */
const latePopup = {
  create: ({ report, sourceCode }) => ({
    'FunctionDeclaration[async=false]:has(Identifier[name="showPop"])'(node) {
      const [opener] = sourceCode.getDeclaredVariables(node)
      for (const { identifier } of opener.references) {
        const isLate = sourceCode.getAncestors(identifier).some((around) => around.async)
        if (isLate) report({ node: identifier, message: LATE_POPUP })
      }
    },
  }),
}

/** Areas that all other areas may import. */
const shared = ['account', 'order', 'payment', 'user']
const areas = readdirSync(new URL('src/areas', import.meta.url))

/** Imports that are forbidden for an area, even of types. */
const unknown = {
  order: [
    {
      regex: '(areas|\\.\\.)/payment/',
      message: '`payment` imports `order`, so `order` must not import `payment`.',
    },
  ],
}

const area = (name) => {
  const closed = areas.filter((other) => other !== name && !shared.includes(other))
  const others = {
    regex: `(areas|\\.\\.)/(${closed.join('|')})/`,
    allowTypeImports: true,
    message: `Other areas may only import ${shared.join(', ')}.`,
  }
  return layer(`areas/${name}`, ['pages', 'shell'], ways, others, ...(unknown[name] ?? []))
}

export default defineConfig(
  { ignores: ['build', 'dist', 'public', 'test-results', 'playwright-report'] },
  tseslint.configs.recommended,
  vue.configs['flat/recommended'],
  // Prettier decides about the layout.
  vue.configs['no-layout-rules'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: tseslint.parser } },
  },
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/no-v-html': 'error',
      // Ad blockers hide elements with these classes.
      'vue/no-restricted-class': ['error', '/^ad(s|verts?)?$/'],
      'vue/no-restricted-html-elements': [
        'error',
        { element: 'main', message: 'The page frame already has it.' },
      ],
      'vue/no-restricted-syntax': [
        'error',
        {
          selector: 'VElement[name="form"] VElement[name=/fields?$/]',
          message: 'Use a van-form: in a plain form, fields swallow the Enter key.',
        },
        {
          selector:
            'VElement[name=/^(van-)?form$/]:not(:has(VAttribute[key.name="type"][value.value="submit"]))',
          message: 'Only a button with type="submit" sends a form.',
        },
      ],
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_' },
      ],
      'no-console': ['error', { allow: ['warn', 'error'] }],
      'no-restricted-syntax': ['error', SPREAD_LITERAL],
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts', '**/*.bench.ts'],
    plugins: { app: { rules: { 'late-popup': latePopup } } },
    rules: {
      'no-restricted-syntax': [
        'error',
        SPREAD_LITERAL,
        ...['callee.name', 'callee.property.name'].map((name) => ({
          selector: `CallExpression[${name}=/^(${CALLS})$/] > Literal[value=/^\\u002F/]`,
          message: 'Add the path of the service to APIPATH.',
        })),
        {
          selector:
            'CallExpression[callee.property.name="getMethod"][callee.object.type!="ThisExpression"]:not(CallExpression[callee.name="computed"] *)',
          message: 'Use `hasRight`: it reports a missing right and reloads the user.',
        },
        {
          selector: ':function[async=true] Identifier[name=/^(hidePop|showPop)$/]',
          message: LATE_POPUP,
        },
        {
          selector:
            'CallExpression[callee.name=/^use(Record|Load)$/] > :function:has(:statement:has(AwaitExpression) ~ :statement AwaitExpression):not(:has(Identifier[name=/^(loadQuietly|quietly)$/]))',
          message:
            'After an `await` the page no longer handles the errors of a request: run it in `quietly`, the last argument of the load.',
        },
      ],
      'app/late-popup': 'error',
    },
  },
  layer('pages', ['shell'], ways),
  ...areas.map(area),
  layer('components', ['pages', 'areas', 'shell'], ways),
  layer('state', ['pages', 'areas', 'components', 'shell']),
  layer('libs', ['pages', 'areas', 'components', 'shell', 'state']),
  layer('platform', ['pages', 'areas', 'components', 'shell', 'state', 'libs']),
  { files: ['src/platform/**'], rules: { 'no-restricted-globals': 'off' } },
  {
    files: ['src/shell/PageFrame.vue'],
    rules: { 'vue/no-restricted-html-elements': 'off' },
  },
  {
    files: ['scripts/**', 'src/libs/core/messages.ts'],
    rules: { 'no-console': 'off' },
  },
)
