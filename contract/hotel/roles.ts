import { fieldsOf } from '#contract/fields.ts';

/** In landing order: a member starts on the first that their role has. */
export const HOTEL_TABS = [
  'overview',
  'stays',
  'rooms',
  'folios',
  'housekeeping',
  'maintenance',
  'food-menu',
  'drinks',
  'shop-items',
  'guests',
  'complaints',
  'room-types',
  'rate-plans',
  'analytics',
  'ai-cpa',
  'shifts',
  'audit-log',
  'roles',
] as const;

export type HotelTab = (typeof HOTEL_TABS)[number];

export interface HotelRole {
  key: string;
  name: string;
  desc: string;
  hotelOnly: boolean;
  readonly: boolean;
  tabs: string[];
  builtin: boolean;
}

export interface RoleAssignment {
  roleKey: string;
  displayName: string;
  email: string;
  assignedAt: string;
}

export interface RolesStore {
  roles: Record<string, HotelRole>;
  /** By user id. */
  assignments: Record<string, RoleAssignment>;
  /** Those that existed when the roles were stored: whichever of them a role lacks was taken from it. */
  sections: string[];
}

export const ROLES_STORE_PREFIX = 'vexla-hotel-roles:';

/** Where the company's settings hold the store. */
export const rolesSettingKey = (tenantId: string) => `pref:${ROLES_STORE_PREFIX}${tenantId}`;

const CATALOGUE_TABS = ['food-menu', 'drinks', 'shop-items'] as const;

function builtIn(
  key: string,
  name: string,
  desc: string,
  tabs: readonly HotelTab[],
  marks?: Partial<HotelRole>,
): HotelRole {
  return { key, name, desc, hotelOnly: true, readonly: false, tabs: [...tabs], builtin: true, ...marks };
}

const HOTEL_BUILTIN_ROLES = [
  builtIn('manager', 'Hotel Manager', 'Runs the whole hotel and its roles.', HOTEL_TABS, { hotelOnly: false }),
  builtIn('front_desk', 'Front Desk', 'Books stays, checks guests in and out, and takes payments.', [
    'overview',
    'stays',
    'rooms',
    'folios',
    'guests',
    'complaints',
    'shifts',
  ]),
  builtIn('housekeeping', 'Housekeeping', 'Cleans and inspects the rooms.', ['rooms', 'housekeeping']),
  builtIn('maintenance', 'Maintenance', 'Repairs the rooms.', ['rooms', 'maintenance']),
  builtIn('restaurant', 'Restaurant & Bar', 'Keeps the menus and charges orders to folios.', CATALOGUE_TABS),
  builtIn(
    'auditor',
    'Auditor',
    'Reads the accounts and the figures, and changes nothing.',
    ['overview', 'stays', 'folios', 'analytics', 'ai-cpa', 'shifts', 'audit-log'],
    { readonly: true },
  ),
];

/** Those of every store without `sections`. One that is new since belongs only into `HOTEL_TABS` and the roles above. */
const FIRST_SECTIONS = [
  'overview',
  'stays',
  'rooms',
  'folios',
  'housekeeping',
  'maintenance',
  'food-menu',
  'drinks',
  'shop-items',
  'guests',
  'complaints',
  'room-types',
  'rate-plans',
  'analytics',
  'ai-cpa',
  'shifts',
  'audit-log',
  'roles',
];

/** A built-in role gains each section that is newer than the store, where the table above gives it to that role. */
function withNewSections(role: HotelRole, known: readonly string[]): HotelRole {
  const given = HOTEL_BUILTIN_ROLES.find(({ key }) => role.builtin && key === role.key)?.tabs ?? [];
  const added = given.filter((tab) => !known.includes(tab) && !role.tabs.includes(tab));
  if (!added.length) return role;
  return { ...role, tabs: HOTEL_TABS.filter((tab) => role.tabs.includes(tab) || added.includes(tab)) };
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

function readRole(key: string, stored: unknown): HotelRole {
  const { name, desc, hotelOnly, readonly, tabs, builtin } = fieldsOf(stored);
  return {
    key,
    name: textOf(name) || key,
    desc: textOf(desc),
    hotelOnly: hotelOnly === true,
    readonly: readonly === true,
    tabs: Array.isArray(tabs) ? tabs.map(textOf) : [],
    builtin: builtin === true,
  };
}

function readAssignment(stored: unknown): RoleAssignment {
  const { roleKey, displayName, email, assignedAt } = fieldsOf(stored);
  return {
    roleKey: textOf(roleKey),
    displayName: textOf(displayName),
    email: textOf(email),
    assignedAt: textOf(assignedAt),
  };
}

function parsed(text: unknown): unknown {
  try {
    return JSON.parse(textOf(text));
  } catch {
    return undefined;
  }
}

/** Whatever cannot be read counts as empty. A missing built-in role is added, and an edited one is kept. */
export function readRolesStore(text: unknown): RolesStore {
  const stored = fieldsOf(parsed(text));
  const known = Array.isArray(stored.sections) ? stored.sections.map(textOf) : FIRST_SECTIONS;
  const roles = Object.entries(fieldsOf(stored.roles)).map(([key, role]) =>
    withNewSections(readRole(key, role), known),
  );
  const missing = HOTEL_BUILTIN_ROLES.filter(({ key }) => !roles.some((role) => role.key === key));
  const assigned = Object.entries(fieldsOf(stored.assignments));
  return {
    roles: Object.fromEntries([...roles, ...missing].map((role) => [role.key, role])),
    assignments: Object.fromEntries(assigned.map(([userId, assignment]) => [userId, readAssignment(assignment)])),
    sections: [...HOTEL_TABS],
  };
}

export function roleNamed({ roles }: RolesStore, key: string | undefined): HotelRole | undefined {
  return Object.values(roles).find((role) => role.key === key);
}

export const roleOf = (store: RolesStore, userId: string) => roleNamed(store, store.assignments[userId]?.roleKey);

/** "Front Desk / Night" gives `front_desk_night`. */
export function roleKeyFor(name: string): string {
  return name
    .toLowerCase()
    .replaceAll(/[^a-z0-9]+/g, '_')
    .replaceAll(/^_|_$/g, '');
}

/** The tabs that give each ability: a tab also opens what its forms choose from. A read-only role loses each `.write`. */
const ABILITY_TABS = {
  'overview.read': ['overview'],
  'stays.read': ['stays', 'guests', 'complaints'],
  'stays.write': ['stays'],
  'guests.read': ['guests', 'stays', 'complaints'],
  'guests.write': ['guests', 'stays'],
  'guest-view.read': ['guests'],
  'complaints.read': ['complaints'],
  'complaints.write': ['complaints', 'guests'],
  'rooms.read': ['rooms', 'stays', 'housekeeping', 'maintenance'],
  'rooms.write': ['rooms'],
  'prices.read': ['room-types', 'rate-plans', 'rooms', 'stays'],
  'room-types.write': ['room-types'],
  'rate-plans.write': ['rate-plans'],
  'folios.read': ['folios', ...CATALOGUE_TABS],
  'folios.write': ['folios'],
  'charges.write': ['folios', ...CATALOGUE_TABS],
  'refunds.write': ['stays', 'folios'],
  'hand-offs.write': ['stays', 'folios', 'guests', 'complaints'],
  'housekeeping.read': ['housekeeping'],
  'housekeeping.write': ['housekeeping'],
  'maintenance.read': ['maintenance'],
  'maintenance.write': ['maintenance'],
  'new-task.write': ['housekeeping', 'rooms'],
  'new-ticket.write': ['maintenance', 'rooms'],
  'catalogue.read': CATALOGUE_TABS,
  'catalogue.write': CATALOGUE_TABS,
  'analytics.read': ['analytics'],
  'snapshots.read': ['ai-cpa'],
  'shifts.read': ['shifts'],
  'shifts.write': ['shifts'],
  'audit-log.read': ['audit-log'],
  'roles.write': ['roles'],
} satisfies Record<string, readonly HotelTab[]>;

export type Ability = keyof typeof ABILITY_TABS;

export const ABILITIES = Object.keys(ABILITY_TABS).filter((key): key is Ability => key in ABILITY_TABS);

/** A member without a hotel role has every tab but the roles. */
export function abilitiesOf(role: HotelRole | undefined): Ability[] {
  if (!role) return ABILITIES.filter((ability) => ability !== 'roles.write');
  return ABILITIES.filter(
    (ability) =>
      ABILITY_TABS[ability].some((tab) => role.tabs.includes(tab)) && !(role.readonly && ability.endsWith('.write')),
  );
}
