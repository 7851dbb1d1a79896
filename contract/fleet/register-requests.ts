import type { Listed, OfTenant } from '../requests.ts';
import type { FleetRole } from './fleet-roles.ts';
import type {
  ApiMode,
  FieldsOf,
  FleetRecord,
  IdField,
  Mode,
  RECORD_TYPES,
  RecordOf,
  RecordType,
} from './record-types.ts';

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
  /** Of a clearing job: pays the invoice from what the client paid before it. */
  useHeld?: boolean | undefined;
}

/** What became of a request: a new invoice, changes to the one that the record has, or nothing that it lacked. */
export type InvoiceOutcome = 'raised' | 'updated' | 'unchanged';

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
  /**
   * Production: a new driver of a known name who has another licence, national ID or phone is refused, and never takes
   * over the known one's. A payment on a client's account before its invoice is held for the client where `method`
   * says that it went; the account counts it once, less its refunds, and follows every credit and new price of an invoice.
   * An amount that moves between the charges of one paid invoice leaves nothing owed. A rental extra or a damage that comes
   * after its booking's invoice gets an activity entry “invoice_unchanged”. A trip with a sum is refused from whoever
   * reaches the fleet through Manufacturing alone.
   *
   * A new fuel tank's `balanceLitres` count at the `avgCostPerLitre` that comes with them, and so does what is issued of
   * them. It keeps both as `openingLitres`, 0 for an empty tank, and `openingCostPerLitre`, by which they can be
   * corrected.
   */
  [Type in Exclude<RecordType, WithoutForm> as `POST ${Table[Type]['path']}`]: {
    query: Scoped;
    body: SentRecord<Type>;
    reply: RecordOf<Type>;
  };
} & {
  /**
   * An emptied text is sent empty, and an emptied number as null.
   *
   * Production: an invoice that nobody has paid follows the record's price and customer. For whatever an invoice still lacks
   * after a save, and for one that stands after a cancellation, the record's activity gets an entry “invoice_unchanged”,
   * after that of the save, whose summary names the invoice and the way on. So does a cancelled booking's or job's for each
   * invoice of its extras, damage or charges that is still owed, and a cancelled job's for charges that stay on its client's
   * account. There is none where the invoice has the record's price as it stands, or has it since it was credited. A booking
   * keeps `agreedReturnAt`, by which a late return can be corrected.
   */
  [Type in Exclude<RecordType, WithoutForm> as `POST ${Table[Type]['path']}/update`]: {
    body: SentRecord<Type> & Record<IdField<Type>, string>;
    reply: RecordOf<Type>;
    updates: boolean;
  };
};

interface Searched {
  q: string;
}

declare module '#contract/requests.ts' {
  interface Requests extends RegisterRequests {
    /**
     * Only a vehicle sale's names the chosen office.
     *
     * Production: “cancelled” on a fuel log, a tank purchase or issue, a tyre or a part takes back its expense, its
     * litres and its stock. A purchase whose fuel was used can be cancelled too: the tank then stands below zero until the
     * right one is entered. A tank is worked out by day, purchases first, and what left it before any purchase costs what
     * the next one costs. “reconciled” on cash that a driver collected pays
     * the trip's invoice, and holds the rest for the customer. “captured” on a rental deposit pays the booking's open
     * invoices from it; “forfeited” does so too and invoices the rest. “cancelled” on a vehicle sale credits its invoice
     * and leaves its receipts on their days, so that what was paid is held for the buyer.
     */
    'POST /tarvolt360/records/transition': { query: Scoped; body: RecordRef & { status: string } };
    'GET /tarvolt360/activity': { query: RecordRef; reply: Listed<'activities?', Activity> };
    /** Production: a link to a document that was voided or deleted has the status “void”. */
    'GET /tarvolt360/integration-refs': { reply: Listed<'integrationRefs?', ModuleLink>; own: true };
    'POST /tarvolt360/integration-refs': { body: ModuleLink };
    /**
     * Production: with `useHeld`, the client's held payments settle the new invoice, as far as they reach. The line of a
     * “disbursement” charge goes to an account for money laid out for clients, and is no revenue. Cash that a driver handed
     * in before the invoice of its trip pays it.
     *
     * An invoice that the record has already is brought up to date: the new price and new charges are added, what was paid
     * stays paid, and the rest is owed. One that was credited, edited by hand, filed with TRA, paid beyond the new price or
     * closed with its month is refused with “invoice_kept”, unless it has the record's price already. One that was credited
     * in full before anybody paid it is replaced by a new one, and its own link becomes “void”. What was cancelled or waived
     * gets no invoice. The reply names the invoice's customer, whom a paid one keeps when its record gets another.
     */
    'POST /tarvolt360/accounting/invoice-requests': {
      body: InvoiceRequest;
      reply: { invoiceId?: string; referenceNumber?: string; customerName?: string; outcome?: InvoiceOutcome };
    };
    'POST /tarvolt360/receipts/fetch': {
      body: RecordRef;
      reply: { pending?: boolean; status?: string; fiscalReceiptNumber?: string };
    };
    'GET /tarvolt360/notifications': { reply: Listed<'notifications?', Reminder>; own: true };
    'GET /tarvolt360/mode-settings': { query: { mode: ApiMode }; reply: { settings?: ModeSettings } };
    'POST /tarvolt360/mode-settings': {
      body: { mode: ApiMode; settings: ModeSettings };
      reply: { settings?: ModeSettings };
      updates: boolean;
    };
    /** Production: a role for one office or branch gives its rights there alone, also to whoever has another everywhere. */
    'POST /tarvolt360/role-assignments/revoke': { body: { assignmentId: string; status: 'active' | 'revoked' } };
    'GET /tarvolt360/roles': {
      reply: {
        roleCatalog: FleetRole[];
        customRoles: FleetRole[];
        canManageRoles: boolean;
        permissions: string[];
        /**
         * Production: those that the member reads. Whatever else a role does not keep is refused: its lists, records,
         * reports, reminders and links.
         */
        modes?: Mode[];
      };
      own: true;
    };
    'POST /tarvolt360/roles': { body: { customRoles: FleetRole[] }; own: true };
    /**
     * Production: leaves out whoever is known only from records of modes that the member does not read. Phone numbers are
     * for those who invoice.
     */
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
