/*
 * Sets out the permissions of the attorneys module and the seven preset roles that grant them, and
 * hands both to `definePermissions`. Most grants come from the shared lists `INTAKE`, `FILE_WORK`
 * and `ADVOCACY`, so a change to one list reaches each role that spreads it. The types for
 * permissions and roles are read off the result instead of being written out a second time.
 */
import { definePermissions, type PageRole } from '#contract/auth/permissions.ts';

/** A role that the firm made. Empty `kpis` follow from the rest. */
export interface CustomFirmRole extends PageRole {
  createdAt?: string | undefined;
  updatedAt?: string | undefined;
}

/**
 * Paralegals get this list directly, advocates and partners by way of `ADVOCACY`. The clerk's role
 * names three of the five itself, so an addition here does not reach clerks. `as const` keeps the
 * entries as literal types; without it a spread would yield plain strings.
 */
const FILE_WORK = ['parties.write', 'hearings.write', 'filings.write', 'documents.write', 'time.write'] as const;
/**
 * Reception and paralegals spread this list, advocates and partners get it through `ADVOCACY`. A
 * permission added here therefore goes to the front desk as well.
 */
const INTAKE = ['matters.write', 'clients.write', 'conflict.write'] as const;
/**
 * Holds 14 of the 19 permissions: 3 from `INTAKE`, 5 from `FILE_WORK` and 6 of its own. It lacks
 * `trust.write`, `diy.write`, `settings.write` and the two in `ALWAYS`; the partner's role adds
 * the first two, so whatever is added here goes to partners too.
 */
const ADVOCACY = [
  ...INTAKE,
  ...FILE_WORK,
  'activities.read',
  'billing.write',
  'engagements.write',
  'referrals.write',
  'compliance.write',
  'reports.read',
] as const;
/**
 * Passed as both `always` and `withoutRole`, so the two cannot drift apart. No preset role lists
 * these by name: reception, which books appointments, does not mention `appointments.write`, so
 * taking it out here would leave that role without it.
 */
const ALWAYS = ['appointments.write', 'activities.write'] as const;

/** The order of the roles decides which one shapes the page of a member who holds several. */
export const firmRoles = definePermissions({
  module: 'attorneys',
  slot: 'primary',
  permissions: [
    'matters.write',
    'clients.write',
    'parties.write',
    'conflict.write',
    'appointments.write',
    'hearings.write',
    'activities.write',
    'activities.read',
    'filings.write',
    'documents.write',
    'time.write',
    'billing.write',
    'trust.write',
    'engagements.write',
    'referrals.write',
    'diy.write',
    'compliance.write',
    'reports.read',
    'settings.write',
  ],
  always: ALWAYS,
  withoutRole: ALWAYS,
  customKeyPrefix: 'att_role_',
  roles: {
    attorneys_admin: {
      label: 'Firm administrator',
      swahiliLabel: 'Msimamizi wa kampuni',
      description: 'Everything, with the firm’s settings and roles.',
      swahiliDescription: 'Kila kitu, pamoja na mipangilio na majukumu ya kampuni.',
      aliases: ['managing_partner'],
      permissions: 'all',
    },
    attorneys_partner: {
      label: 'Partner',
      swahiliLabel: 'Mbia',
      description: 'All case work, billing and trust money.',
      swahiliDescription: 'Kazi zote za mashauri, ankara na fedha za amana.',
      aliases: ['partner'],
      permissions: [...ADVOCACY, 'trust.write', 'diy.write'],
    },
    attorneys_advocate: {
      label: 'Advocate',
      swahiliLabel: 'Wakili',
      description: 'Runs cases and drafts their invoices.',
      swahiliDescription: 'Huendesha mashauri na kuandaa rasimu za ankara zake.',
      permissions: ADVOCACY,
    },
    attorneys_paralegal: {
      label: 'Paralegal',
      swahiliLabel: 'Msaidizi wa sheria',
      description: 'Works on files, without billing.',
      swahiliDescription: 'Hufanya kazi za majalada, bila ankara.',
      permissions: [...INTAKE, ...FILE_WORK, 'compliance.write', 'reports.read'],
    },
    attorneys_clerk: {
      label: 'Court clerk',
      swahiliLabel: 'Karani wa mahakama',
      description: 'Court dates, filings and documents.',
      swahiliDescription: 'Tarehe za mahakama, uwasilishaji na nyaraka.',
      permissions: ['hearings.write', 'filings.write', 'documents.write'],
    },
    attorneys_reception: {
      label: 'Reception',
      swahiliLabel: 'Mapokezi',
      description: 'Takes in clients and books appointments.',
      swahiliDescription: 'Hupokea wateja na kupanga miadi.',
      permissions: [...INTAKE, 'parties.write'],
    },
    attorneys_accountant: {
      label: 'Firm accountant',
      swahiliLabel: 'Mhasibu wa kampuni',
      description: 'Invoices, retainers and trust money.',
      swahiliDescription: 'Ankara, ada za awali na fedha za amana.',
      permissions: ['time.write', 'billing.write', 'trust.write', 'engagements.write', 'reports.read'],
    },
  },
});

/**
 * Follows the `permissions` list, so a permission has to be entered there before typed code can
 * name it.
 */
export type FirmPermission = (typeof firmRoles.permissions)[number];
/**
 * Taken from the keys of `roles`. An alias such as `managing_partner` sits inside a role's entry
 * and is not a key.
 */
export type PresetRole = keyof typeof firmRoles.roles;

/** Whoever holds one of these sees, and may correct, everybody's bookings. */
export const EVERY_BOOKING_ROLES = [
  'company_admin',
  'super_admin',
  'owner',
  'tenant_admin',
  'admin',
  'attorneys_admin',
  'managing_partner',
  'director',
  'managing_director',
  'hr_admin',
  'hr_manager',
  'hr_director',
  'ceo',
];
