import { signal } from '@preact/signals';
import type { Details } from '#contract/manufacturing/action.ts';
import type { Movement } from '#contract/manufacturing/coffee/movement.ts';
import type { Result } from '#core/requests/request.ts';

interface FleetDriver {
  fullName?: string;
  phone?: string;
  licenceNumber?: string;
  defaultPlateNumber?: string;
  transporterName?: string;
}

/** The page's link to the fleet's register. None of its calls rejects. */
export interface FleetLink {
  /** Reads the register if it has not been read, and answers whether the link is live. */
  load: () => Promise<boolean>;
  /** Empty until it has loaded. These two may read signals. */
  drivers: () => readonly FleetDriver[];
  vehicles: () => readonly { plateNumber?: string }[];
  saveDriver: (
    driver: {
      fullName: string;
      phone: string;
      licenceNumber: string;
      defaultPlateNumber: string;
      engagement: 'third_party' | 'employee';
      /** Their record in HR. */
      employeeId?: string | undefined;
    },
    headers?: Record<string, string>,
  ) => Promise<Result>;
  /** `goods` names the load; `weighOut` holds "Vehicle reg", "Driver" and "Net kg". */
  openTrip: (movement: Movement, goods: string, weighOut: Details) => Promise<unknown>;
  closeTrip: (movement: Movement) => Promise<unknown>;
}

/** While it is empty, drivers are the plant's own records and a movement makes no trip. */
export const fleetSlot = signal<FleetLink>();
