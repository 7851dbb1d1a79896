/*
 * Builds the permissions of the microfinance module from lists of section ids and lists of
 * actions. Two helpers turn section ids into `open:` and `keep:` permissions, and the role table
 * combines these with the action lists. The whole goes through `definePermissions`, and the union
 * of permission names is derived from its result. A section added to one of the lists therefore
 * also reaches the roles that spread that list.
 */
import { definePermissions } from '#contract/auth/permissions.ts';

const LENDING_SECTIONS = ['clients', 'groups', 'products', 'applications', 'loans'] as const;
const COLLECTING_SECTIONS = ['payments', 'arrears', 'collections', 'reminders'] as const;
const REPORTING_SECTIONS = ['credit-reports', 'reports', 'bot-returns', 'documents', 'complaints'] as const;
/**
 * Role lists that name their sections one by one, such as the cashier's, leave these two out. They
 * are handed over separately as `always`.
 */
const ALWAYS = ['dashboard', 'calculator'] as const;

/** Every section but Trash and Settings. */
const WORKING_SECTIONS = [
  ...ALWAYS,
  ...LENDING_SECTIONS,
  ...COLLECTING_SECTIONS,
  ...REPORTING_SECTIONS,
  'savings',
  'eod',
  'audit',
] as const;

/**
 * The two ids that `WORKING_SECTIONS` leaves out are added here, otherwise `opens` would not
 * accept them.
 */
export type SectionId = (typeof WORKING_SECTIONS)[number] | 'trash' | 'settings';

/**
 * The type parameter keeps the literal ids: `opens('loans')` is typed as a list of 'open:loans',
 * not of strings, and a misspelt section does not compile.
 */
const opens = <Id extends SectionId>(...ids: Id[]) => ids.map((id) => `open:${id}` as const);

/** Sections whose records are changed by whoever opens them, unless their role only reads. */
const keeps = <Id extends 'complaints' | 'eod' | 'bot-returns'>(...ids: Id[]) => ids.map((id) => `keep:${id}` as const);
const KEEPING = keeps('complaints', 'eod', 'bot-returns');

const FIELD_WORK = ['manage_clients', 'appraise_loan', 'approve_loan', 'record_payment', 'follow_arrears'] as const;

/**
 * Spread as a whole only into the branch manager. The accountant, the cashier and the internal
 * auditor name the few they hold, so an addition here does not reach them.
 */
const SUPERVISION = [
  'approve_kyc',
  'blacklist',
  'disburse_loan',
  'reschedule_loan',
  'reverse_payment',
  'waive_penalty',
  'view_history',
] as const;

/**
 * No role lists these by name. The director and the CEO have 'all' instead.
 */
const DIRECTION = [
  'manage_settings',
  'manage_products',
  'delete_product',
  'delete_client',
  'delete_group',
  'delete_loan',
  'purge_trash',
] as const;

/**
 * `trash` and `settings` are opened by no role but the two with 'all', because the others build on
 * `WORKING_SECTIONS` or on parts of it. The internal auditor opens every working section but holds
 * no `keep:` permission, which is what makes that role read-only there.
 */
export const lending = definePermissions({
  module: 'microfinance',
  slot: 'primary',
  permissions: [
    ...opens(...WORKING_SECTIONS, 'trash', 'settings'),
    ...KEEPING,
    ...FIELD_WORK,
    ...SUPERVISION,
    ...DIRECTION,
    'credit_report',
    'record_capital',
  ],
  always: opens(...ALWAYS),
  withoutRole: [...opens(...WORKING_SECTIONS), ...KEEPING],
  roles: {
    director: { label: 'Director', swahiliLabel: 'Mkurugenzi', permissions: 'all' },
    ceo: { label: 'CEO', swahiliLabel: 'Afisa Mtendaji Mkuu', permissions: 'all' },
    branch_manager: {
      label: 'Branch Manager',
      swahiliLabel: 'Meneja wa Tawi',
      aliases: ['loan_manager'],
      permissions: [...opens(...WORKING_SECTIONS), ...KEEPING, ...FIELD_WORK, ...SUPERVISION, 'credit_report'],
    },
    loan_officer: {
      label: 'Loan Officer',
      swahiliLabel: 'Afisa Mikopo',
      aliases: ['credit_officer'],
      permissions: [
        ...opens(...LENDING_SECTIONS, ...COLLECTING_SECTIONS, 'credit-reports', 'reports', 'documents', 'complaints'),
        ...keeps('complaints'),
        ...FIELD_WORK,
        'credit_report',
      ],
    },
    credit_committee: {
      label: 'Credit Committee',
      swahiliLabel: 'Kamati ya Mikopo',
      permissions: [
        ...opens(...LENDING_SECTIONS, 'arrears', 'credit-reports', 'reports', 'documents'),
        'appraise_loan',
        'approve_loan',
        'credit_report',
      ],
    },
    accountant: {
      label: 'Accountant',
      swahiliLabel: 'Mhasibu',
      permissions: [
        ...opens('loans', 'payments', 'arrears', 'savings', 'reports', 'bot-returns', 'eod'),
        ...keeps('eod', 'bot-returns'),
        'disburse_loan',
        'record_payment',
        'reverse_payment',
        'record_capital',
      ],
    },
    cashier: {
      label: 'Cashier',
      swahiliLabel: 'Keshia',
      permissions: [...opens('clients', 'loans', 'payments', 'savings'), 'disburse_loan', 'record_payment'],
    },
    internal_auditor: {
      label: 'Internal Auditor',
      swahiliLabel: 'Mkaguzi wa Ndani',
      aliases: ['auditor', 'compliance', 'compliance_officer'],
      permissions: [...opens(...WORKING_SECTIONS), 'view_history', 'credit_report'],
    },
    marketing_officer: {
      label: 'Marketing Officer',
      swahiliLabel: 'Afisa Masoko',
      permissions: opens('clients', 'groups', 'products', 'applications', 'complaints'),
    },
  },
});

export type LendingPermission = (typeof lending.permissions)[number];
