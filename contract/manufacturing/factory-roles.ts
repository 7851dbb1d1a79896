/*
 * Defines the roles of the factory mode and answers two questions about them. The keys of `DUTIES`
 * serve as the permissions, so a role is given duties, and `rightToRecord` goes the other way,
 * from a record's type to its duty and the right for it. `isCashierAtPlant` looks beyond this
 * mode, at the member's roles as a whole.
 */
import { definePermissions, type Right, worksInOtherMode } from '../auth/permissions.ts';
import { isCashierInBooks, normalKey } from '../auth/role-access.ts';

/** Each duty, with the records that it may write. */
const DUTIES = {
  production: ['production-order', 'order-update', 'batch-close', 'scrap-rework'],
  materials: ['stock-receive', 'material-issue', 'procurement-need', 'dispatch-confirm'],
  quality: ['qc-check'],
  maintenance: ['log-breakdown', 'machine-fixed'],
  sales: ['sale-record'],
  expenses: ['expense-record'],
  catalogue: ['menu-item', 'drink-item', 'resale-item', 'menu-group'],
};

/**
 * The duties named in `permissions` below must be keys of `DUTIES`, since `rightToRecord` asks for
 * a right by such a key.
 */
export const factoryRoles = definePermissions({
  module: 'manufacturing',
  mode: { id: 'factory', labelEn: 'Factory and restaurant', labelSw: 'Kiwanda na mgahawa' },
  slot: 'specialty',
  permissions: Object.keys(DUTIES),
  withoutRole: 'all',
  yieldsToOtherModes: true,
  roles: {
    factory_manager: { label: 'Factory Manager', swahiliLabel: 'Meneja wa Kiwanda', permissions: 'all' },
    factory_supervisor: {
      label: 'Production Supervisor',
      swahiliLabel: 'Msimamizi wa Uzalishaji',
      permissions: ['production', 'materials', 'maintenance'],
    },
    factory_storekeeper: { label: 'Storekeeper', swahiliLabel: 'Mtunza Stoo', permissions: ['materials'] },
    factory_inspector: { label: 'Quality Inspector', swahiliLabel: 'Mkaguzi wa Ubora', permissions: ['quality'] },
    factory_technician: { label: 'Technician', swahiliLabel: 'Fundi', permissions: ['maintenance'] },
    factory_counter_clerk: {
      label: 'Counter Clerk',
      swahiliLabel: 'Muuzaji wa Kaunta',
      permissions: ['sales', 'expenses'],
    },
  },
});

/** Whoever only sells at the counter: a cashier who has no higher role in any mode of the plant. */
export function isCashierAtPlant(member: { roles?: string[] } | null): boolean {
  // The counter clerk's role is taken out before the check, as it gives a cashier nothing higher.
  // With "cashier factory_counter_clerk" just "cashier" is left, while an added
  // "factory_supervisor" stays and makes the answer false.
  const higher = (member?.roles ?? []).filter((role) => normalKey(role) !== 'factory_counter_clerk');
  return isCashierInBooks(member) && !worksInOtherMode('manufacturing', undefined, higher);
}

/** Nothing for a type of another mode. */
export function rightToRecord(actionType: string): Right | undefined {
  // "qc-check" leads to `quality`. Each type stands under one duty; if it stood under two, the
  // first would decide.
  const duty = Object.entries(DUTIES).find(([, types]) => types.includes(actionType));
  return duty && factoryRoles.right(duty[0]);
}
