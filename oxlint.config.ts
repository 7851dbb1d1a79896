import { defineConfig, type OxlintOverride } from 'oxlint';

/** From the top down: a layer may import only those after it, and `contract/`. */
const WEB_LAYERS = ['pages', 'shell', 'features', 'documents', 'widgets', 'ui', 'core'];
const WEB_ALIASES = WEB_LAYERS.map((layer) => `#${layer}/**`);

const NOT_FOR_SERVER = [...WEB_ALIASES, '#desktop/**', '#e2e/**'];

const REPEATING_IDS = {
  name: 'preact/hooks',
  importNames: ['useId'],
  message: 'Its ids repeat in dialogs: use useUniqueId of #ui/use-unique-id.ts.',
};

function mayNotImport(files: string, forbidden: string[], more: Partial<OxlintOverride> = {}): OxlintOverride {
  const patterns = [{ group: forbidden, message: 'Imports run down the layers: see ARCHITECTURE.md.' }];
  return {
    files: [files],
    rules: { 'no-restricted-imports': ['error', { patterns, paths: [REPEATING_IDS] }] },
    ...more,
  };
}

/** Every module keeps its books and its stock with these. They know none of the modules. */
const SERVER_BASE = 'server/{accounting,ledger,inventory,payments,stock}/**';
const SERVER_MODULES = [
  'ads-manager',
  'agency',
  'ai-agent',
  'ai-cpa',
  'attorneys',
  'crm',
  'customer-portal',
  'ecommerce',
  'farming',
  'filing-pro',
  'fiscal',
  'fleet',
  'hosting-connector',
  'hotel',
  'hr-payroll',
  'mail',
  'manufacturing',
  'microfinance',
  'pos',
  'procurement',
  'recruiting',
  'referrals',
  'reporting',
  'social-media',
  'solvane',
  'teamwork',
  'web-hosting',
].map((module) => `**/${module}/**`);

const MARKUP_MESSAGE = 'Outside text is never markup: draw it with JSX, or pass rich text through the sanitiser.';

export default defineConfig({
  plugins: ['typescript', 'unicorn', 'oxc', 'import', 'react'],
  jsPlugins: ['./tooling/lint-rules.ts'],
  options: { typeAware: true },
  categories: { correctness: 'error' },
  rules: {
    eqeqeq: ['error', 'always', { null: 'ignore' }],
    'no-nested-ternary': 'error',
    'no-alert': 'error',
    'no-var': 'error',
    'prefer-const': 'error',
    'no-restricted-properties': [
      'error',
      ...['innerHTML', 'outerHTML', 'insertAdjacentHTML'].map((property) => ({ property, message: MARKUP_MESSAGE })),
      { object: 'document', property: 'write', message: MARKUP_MESSAGE },
    ],
    'import/no-cycle': 'error',
    'import/no-duplicates': 'error',
    'react/no-danger': 'error',
    // Signals are changed in place and read while rendering, which these rules would forbid.
    'react/exhaustive-deps': 'off',
    'react/immutability': 'off',
    'react/refs': 'off',
    'react/purity': 'off',
    'react/jsx-key': 'off',
    'typescript/no-explicit-any': 'error',
    'typescript/no-floating-promises': 'error',
    // Our objects hold closures, not methods that need `this`.
    'typescript/unbound-method': 'off',
    'unicorn/filename-case': ['error', { case: 'kebabCase' }],
    'vexla/objects-are-typed': 'error',
    'vexla/relative-imports-stay-inside': 'error',
    'vexla/edited-forms-name-their-record': 'error',
  },
  overrides: [
    ...WEB_LAYERS.map((layer, depth) =>
      mayNotImport(`web/${layer}/**`, [...WEB_ALIASES.slice(0, depth), '#server/**', '#desktop/**', '#e2e/**']),
    ),
    mayNotImport('contract/**', [...WEB_ALIASES, '#server/**', '#desktop/**', '#e2e/**']),
    mayNotImport('server/**', NOT_FOR_SERVER),
    // An override replaces the one before it, so this one repeats what it forbids.
    mayNotImport(SERVER_BASE, [...NOT_FOR_SERVER, ...SERVER_MODULES], {
      excludeFiles: ['**/*.test.ts', '**/*-demo.ts', '**/testing/**'],
    }),
    mayNotImport('desktop/**', [...WEB_ALIASES, '#server/**', '#e2e/**']),
  ],
});
