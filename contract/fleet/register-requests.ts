import type { Listed, OfTenant } from '../requests.ts';
import type { FleetRole } from './fleet-roles.ts';
import type { ApiMode, FieldsOf, FleetRecord, IdField, RECORD_TYPES, RecordOf, RecordType } from './record-types.ts';

export interface RecordRef {
  recordType: RecordType;
  recordId: string;
}

/** Says that a record has a counterpart in another module. */
export interface ModuleLink extends RecordRef {
  mode: ApiMode;
  targetModule: string;
  targetType: string;
  targetId: string;
  status: string;
}

export interface Activity {
  eventName?: string;
  summary?: string;
  createdAt?: string;
}

export interface Reminder {
  title?: string;
  body?: string;
  eventName?: string;
  channel?: string;
  /** Of a text message: `sent` once it has gone, and to whom. */
  status?: string;
  metadata?: { phone?: string };
  createdAt?: string;
}

export type ModeSettings = Record<string, string | number | boolean>;

export interface InvoiceRequest extends RecordRef {
  mode: ApiMode;
  sourceReference: string;
  customerId?: string | undefined;
  customerName?: string | undefined;
  lines: { description: string; quantity: number; unitPrice: number }[];
}

/** An entry of another module's list, as a picker shows it. */
export interface PickerItem {
  id: string;
  name: string;
  phone?: string | undefined;
  company?: string | undefined;
  nationalId?: string | undefined;
  unitCost?: number | undefined;
}

/** The chosen office, when there is one. */
export interface Scoped {
  locationId?: string | undefined;
}

type Table = typeof RECORD_TYPES;
/** What a form sends of a record. */
export type SentRecord<Type extends RecordType> = Partial<OfTenant & FieldsOf<Type> & Pick<FleetRecord, 'status'>>;
/** Written only by a device or through another record. */
type WithoutForm = 'vehicle_position' | 'fuel_tank_txn';

type RegisterRequests = {
  [Type in RecordType as `GET ${Table[Type]['path']}`]: {
    query: Scoped & Partial<OfTenant>;
    reply: Listed<`${Table[Type]['list']}?`, RecordOf<Type>>;
  };
} & {
  [Type in Exclude<RecordType, WithoutForm> as `POST ${Table[Type]['path']}`]: {
    query: Scoped;
    body: SentRecord<Type>;
    reply: RecordOf<Type>;
  };
} & {
  /** An emptied text is sent empty, and an emptied number as null. */
  [Type in Exclude<RecordType, WithoutForm> as `POST ${Table[Type]['path']}/update`]: {
    body: SentRecord<Type> & Record<IdField<Type>, string>;
    reply: RecordOf<Type>;
  };
};

interface Searched {
  q: string;
}

declare module '#contract/requests.ts' {
  interface Requests extends RegisterRequests {
    /** Only a vehicle sale's names the chosen office. */
    'POST /tarvolt360/records/transition': { query: Scoped; body: RecordRef & { status: string } };
    'GET /tarvolt360/activity': { query: RecordRef; reply: Listed<'activities?', Activity> };
    'GET /tarvolt360/integration-refs': { reply: Listed<'integrationRefs?', ModuleLink>; own: true };
    'POST /tarvolt360/integration-refs': { body: ModuleLink };
    'POST /tarvolt360/accounting/invoice-requests': { body: InvoiceRequest };
    'POST /tarvolt360/receipts/fetch': {
      body: RecordRef;
      reply: { pending?: boolean; status?: string; fiscalReceiptNumber?: string };
    };
    'GET /tarvolt360/notifications': { reply: Listed<'notifications?', Reminder>; own: true };
    'GET /tarvolt360/mode-settings': { query: { mode: ApiMode }; reply: { settings?: ModeSettings } };
    'POST /tarvolt360/mode-settings': {
      body: { mode: ApiMode; settings: ModeSettings };
      reply: { settings?: ModeSettings };
    };
    'POST /tarvolt360/role-assignments/revoke': { body: { assignmentId: string; status: 'active' | 'revoked' } };
    'GET /tarvolt360/roles': {
      reply: { roleCatalog: FleetRole[]; customRoles: FleetRole[]; canManageRoles: boolean; permissions: string[] };
      own: true;
    };
    'POST /tarvolt360/roles': { body: { customRoles: FleetRole[] }; own: true };
    'GET /tarvolt360/crm/customers': { query: Searched; reply: Listed<'customers?', PickerItem>; own: true };
    'POST /tarvolt360/crm/customers': {
      body: { fullName: string; phone?: string; email?: string };
      reply: { id?: string; name?: string };
    };
    'GET /tarvolt360/hr/employees': { query: Searched & { role?: 'driver' }; reply: Listed<'employees?', PickerItem> };
    'GET /tarvolt360/inventory/items': { query: Searched; reply: Listed<'items?', PickerItem>; own: true };
    'GET /tarvolt360/vendors': { query: Searched; reply: Listed<'items?', PickerItem>; own: true };
  }
}
