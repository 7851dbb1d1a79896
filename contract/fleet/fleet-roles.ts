/*
 * Defines the permissions of the fleet module, the built-in roles that bundle them, and the limits
 * for roles a company makes itself. `definePermissions` takes the whole catalogue, and the
 * `FleetPermission` type is read back from its result, so the list of permissions is written once.
 * `permissionToKeep` links the two halves of the contract: it turns a record's type into the
 * permission needed to write it.
 */
import { type CustomRole, definePermissions } from '../auth/permissions.ts';
import { RECORD_TYPES, type RecordType } from './record-types.ts';

/**
 * Used twice below, in `permissions` and as `withoutRole`, so a permission added here lands in
 * both. `settings.manage` and `access.manage` stay out of it and are listed only in `permissions`.
 * `as const` keeps the exact names for the type.
 */
const OPERATIONS = [
  'records.view',
  'fleet.manage',
  'clearing.manage',
  'rental.manage',
  'sales.manage',
  'finance.manage',
  'reports.view',
] as const;

/**
 * The roles do not repeat `records.view`, which stands under `always`; their lists name what they
 * add to it. `access.manage` is in no list either, so among these roles only the administrator has
 * it, through `all`.
 */
export const fleetRoles = definePermissions({
  module: 'tarvolt360',
  slot: 'specialty',
  permissions: [...OPERATIONS, 'settings.manage', 'access.manage'],
  always: ['records.view'],
  withoutRole: OPERATIONS,
  customKeyPrefix: 'tarvolt_',
  roles: {
    tarvolt_admin: {
      label: 'Tarvolt administrator',
      swahiliLabel: 'Msimamizi wa Tarvolt',
      description: 'Every mode, its settings and who may use it.',
      swahiliDescription: 'Sehemu zote, mipangilio yake na nani anaweza kuzitumia.',
      permissions: 'all',
    },
    fleet_manager: {
      label: 'Fleet manager',
      swahiliLabel: 'Meneja wa magari',
      description: 'Vehicles, trips, fuel and the workshop, with invoices and reports.',
      swahiliDescription: 'Magari, safari, mafuta na gereji, pamoja na ankara na ripoti.',
      permissions: ['fleet.manage', 'finance.manage', 'reports.view', 'settings.manage'],
    },
    fleet_dispatcher: {
      label: 'Dispatcher',
      swahiliLabel: 'Mpanga safari',
      description: 'Day-to-day fleet records, without invoices or reports.',
      swahiliDescription: 'Rekodi za kila siku za magari, bila ankara wala ripoti.',
      permissions: ['fleet.manage'],
    },
    clearing_officer: {
      label: 'Clearing officer',
      swahiliLabel: 'Afisa wa ugomboaji',
      description: 'Clearing jobs, their documents, charges and invoices.',
      swahiliDescription: 'Kazi za ugomboaji, nyaraka, tozo na ankara zake.',
      permissions: ['clearing.manage', 'finance.manage'],
    },
    rental_agent: {
      label: 'Rental agent',
      swahiliLabel: 'Wakala wa ukodishaji',
      description: 'Bookings, handovers, deposits and invoices.',
      swahiliDescription: 'Maombi ya kukodi, makabidhiano, dhamana na ankara.',
      permissions: ['rental.manage', 'finance.manage'],
    },
    vehicle_sales_officer: {
      label: 'Vehicle sales officer',
      swahiliLabel: 'Afisa mauzo ya magari',
      description: 'Sales stock, contracts and collections.',
      swahiliDescription: 'Magari ya kuuza, mikataba na makusanyo.',
      permissions: ['sales.manage', 'finance.manage'],
    },
    tarvolt_auditor: {
      label: 'Tarvolt auditor',
      swahiliLabel: 'Mkaguzi wa Tarvolt',
      description: 'Reads every record and report, and changes nothing.',
      swahiliDescription: 'Husoma rekodi na ripoti zote, bila kubadilisha chochote.',
      permissions: ['reports.view'],
    },
  },
});

export type FleetPermission = (typeof fleetRoles.permissions)[number];

export const MOST_CUSTOM_ROLES = 40;
/**
 * From 2 to 40 characters: a lower-case letter, then letters, digits or underscores.
 * `tarvolt_yard2` passes; `a`, `2nd_yard` and `Yard` do not.
 */
export const ROLE_KEY = /^[a-z][a-z0-9_]{1,39}$/;

export interface FleetRole extends CustomRole {
  permissions?: string[] | undefined;
  mode?: string | undefined;
  defaultScope?: string | undefined;
  basedOn?: string | undefined;
  /** In the catalogue: one of the company's own. */
  custom?: boolean | undefined;
}

/** Every mode's forms pick from these, so each role reads them. */
export const OPEN_TO_ALL_MODES: ReadonlySet<RecordType> = new Set<RecordType>([
  'vehicle',
  'driver',
  'trip',
  'location',
  'role_assignment',
]);

/** What it takes to add or change a record of this type. */
export function permissionToKeep(type: RecordType): FleetPermission {
  // These two types are settled before the mode is looked at, because they take an administrative
  // permission instead of that of a mode.
  if (type === 'role_assignment') return 'access.manage';
  if (type === 'location') return 'settings.manage';
  // Builds the name from the record's mode: `fleet` gives `fleet.manage`. A new mode therefore
  // needs a permission of that form in `OPERATIONS`, or the result is no `FleetPermission`.
  return `${RECORD_TYPES[type].mode}.manage`;
}
