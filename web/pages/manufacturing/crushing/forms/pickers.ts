/*
 * Makes form fields that search a list of known names, accept typed text, or register something
 * new. SOURCES pairs each list in PICKER_LISTS with its placeholder and the function that creates
 * an entry, and picker joins the two into one field. What create returns is turned into details
 * for the form to take, or undefined when nothing came of it.
 */
import type { Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { fillIn } from '../../forms/form-details.ts';
import type { FormField, Typed } from '../../forms/plain-form.ts';
import { openDriverDialog } from '../../shared-mode/driver-dialog.tsx';
import { fleetDrivers } from '../fleet/fleet-register.ts';
import { type Extra, suggested } from './crushing-form.ts';
import { openEquipmentDialog } from './equipment-dialog.tsx';
import { CUSTOMER_ID, PICKER_LISTS } from './picker-lists.ts';
import {
  createCustomer,
  createTank,
  createVendor,
  nameOperator,
  nameTransporter,
  registerVehicle,
} from './quick-dialogs.tsx';

interface Source {
  placeholder: Words;
  /** Answers the name to take, with other details that it brings, or nothing when it was given up. */
  create: (typed: string) => Promise<string | Typed | undefined>;
}

/**
 * Keyed by PICKER_LISTS, so a list added there without a source here fails the type check.
 */
const SOURCES: Record<keyof typeof PICKER_LISTS, Source> = {
  Vehicle: {
    placeholder: ['Search plate, or type/add new…', 'Tafuta namba, au andika/ongeza…'],
    create: registerVehicle,
  },
  Driver: {
    placeholder: ['Search driver, or type/add new…', 'Tafuta dereva, au andika/ongeza…'],
    create: async (typed) => (await openDriverDialog(typed))?.name,
  },
  Operator: {
    placeholder: ['Search operator, or type/add new…', 'Tafuta opereta, au andika/ongeza…'],
    create: nameOperator,
  },
  Equipment: {
    placeholder: ['Search equipment reg, or type/add…', 'Tafuta namba ya mtambo, au andika/ongeza…'],
    create: openEquipmentDialog,
  },
  'Fuel tank': { placeholder: ['Search fuel tank, or create…', 'Tafuta tanki, au ongeza…'], create: createTank },
  'Supplier / note': {
    placeholder: ['Search vendor / station, or create…', 'Tafuta muuzaji / kituo, au ongeza…'],
    create: createVendor,
  },
  Customer: {
    placeholder: ['Search Accounting customer, or add…', 'Tafuta mteja wa Uhasibu, au ongeza…'],
    async create(typed) {
      const made = await createCustomer(typed);
      // Name and id are filled together, which tells the new customer from others of the same
      // name.
      return made && { Customer: made.label, [CUSTOMER_ID]: made.value };
    },
  },
  Transporter: {
    placeholder: ['Search transporter, or type/add…', 'Tafuta msafirishaji, au andika/ongeza…'],
    create: nameTransporter,
  },
  Blaster: {
    placeholder: ['Search blaster/contractor, or add…', 'Tafuta mlipuaji/mkandarasi, au ongeza…'],
    create: async (typed) => typed.trim(),
  },
};

/** Searches, takes what is typed, or registers it. The record keeps the name. */
export function picker(key: keyof typeof PICKER_LISTS, extra?: Extra): FormField {
  // The options are read at the time of the call, so a field built again shows the list as it is
  // then.
  const { placeholder, create } = SOURCES[key];
  return {
    ...suggested(key, PICKER_LISTS[key].value, { placeholder: lang(...placeholder), ...extra }),
    async create(typed) {
      const made = await create(typed);
      // A source that answers with details, such as Customer, has them passed on whole. A plain
      // name is put under the picker's own key, and an empty one, as from a blank Blaster entry,
      // counts as given up.
      if (typeof made === 'object') return made;
      return made ? { [key]: made } : undefined;
    },
  };
}

/** A driver brings their usual lorry, unless another has been entered. */
function usualVehicle(typed: Typed): Typed {
  // The name must equal the fleet's full name exactly; for a driver not found there the usual
  // lorry is blank.
  const driver = fleetDrivers.data?.find(({ fullName }) => fullName === typed.Driver);
  return fillIn(typed, 'Driver', { Vehicle: driver?.defaultPlateNumber ?? '' });
}

export const driverPicker = () => picker('Driver', { fills: usualVehicle });
