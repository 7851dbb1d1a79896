import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, longText, requiredName, shortText } from '../field-shapes.ts';

const text = v.optional(shortText);

export const clientInput = v.object({
  name: requiredName(inBoth(['The client needs a name.', 'Weka jina la mteja.'])),
  companyName: text,
  contactPerson: text,
  email: text,
  phone: text,
  tin: text,
  vrn: text,
  address: text,
  city: text,
  country: text,
  notes: v.optional(longText),
  /** A small picture as a data address, so that it travels with the list. */
  logoUrl: v.optional(
    v.pipe(v.string(), v.maxLength(1_000_000, inBoth(['The logo is too large.', 'Nembo ni kubwa mno.']))),
  ),
  /** `percent_of_spend`, `flat_fee`, or `subscription`, which is also meant when it is absent. */
  billingModel: text,
  status: text,
  feePercent: v.nullish(v.pipe(amount, v.maxValue(100))),
  monthlyFeeTzs: v.nullish(amount),
  packageId: text,
});

export const packageInput = v.object({
  name: requiredName(inBoth(['The package needs a name.', 'Kifurushi kinahitaji jina.'])),
  priceTzs: amount,
  billingCycle: text,
});

export type ClientInput = v.InferOutput<typeof clientInput>;
export type PackageInput = v.InferOutput<typeof packageInput>;

/** The others pay a fee, whatever package they once had. */
export const isSubscriber = ({ billingModel }: Pick<ClientInput, 'billingModel'>) =>
  !billingModel || billingModel === 'subscription';

export interface AgencyClient extends ClientInput {
  clientId: string;
  displayName?: string;
}

export interface AgencyPackage extends Partial<PackageInput> {
  packageId: string;
  name: string;
  /** An `archived` package is listed, but no longer offered. */
  status?: string;
}

export interface ClientBill {
  /** `pending_payment`, `active` once it is paid, or `void`. */
  status: string;
}

/** An older record names its id `id`. */
export type AsListed<Row, Id extends keyof Row> = Omit<Row, Id> & Partial<Pick<Row, Id>> & { id?: string };
