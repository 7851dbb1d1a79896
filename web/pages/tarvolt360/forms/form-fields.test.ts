/*
 * Compares what each form would send for a new record with the fields that the input schema of its
 * kind accepts. Every form is opened on an empty record and its first values are run through the
 * same load and send steps as in use. Names without a place in the schema are collected and held
 * against a short list of expected ones.
 */
import { expect, it } from 'vitest';
import * as fleetInputs from '#contract/fleet/fleet-records.ts';
import { RECORD_INPUTS } from '#contract/fleet/record-inputs.ts';
import { FORM_KINDS } from '#contract/fleet/record-types.ts';
import { present } from '#ui/present.ts';
import { forms as clearing } from '../clearing/forms.tsx';
import { forms as fleet } from '../fleet/forms.tsx';
import { forms as rental } from '../rental/forms.tsx';
import { newBuyerFields, paymentFields, unitPicker } from '../sales/contracts/sale-fields.tsx';
import { forms as sales } from '../sales/forms.tsx';
import { notes } from './fields.tsx';
import type { Forms } from './form-spec.ts';
import { firstValues, sentValues } from './record-form.tsx';

/** The dialog of a sale has stages. */
const saleFields = (isCash: boolean) => ({
  title: '',
  fields: [unitPicker(isCash), ...newBuyerFields(isCash), ...paymentFields(isCash), notes()],
});

/**
 * The two sale kinds come after the spreads, so these plain specs replace any rows of the same
 * kind that have a dialog of their own and would be skipped below.
 */
const forms: Forms = {
  ...fleet,
  ...clearing,
  ...rental,
  ...sales,
  salesAgreement: () => saleFields(false),
  salesCash: () => saleFields(true),
};
/**
 * The schema is found through the record type of the kind. The two fuel kinds come last, to
 * override that lookup.
 */
const schemas: Record<string, { entries: object }> = {
  ...Object.fromEntries(Object.entries(FORM_KINDS).map(([kind, type]) => [kind, Reflect.get(RECORD_INPUTS, type)])),
  fuelTankPurchase: fleetInputs.tankPurchaseInput,
  fuelTankIssue: fleetInputs.tankIssueInput,
};

/** Worked out by the local server, while another takes them as they come. */
const WORKED_OUT = [
  'clearingQuotation: totalAmount',
  'customsDeclaration: totalTaxesAmount',
  'salesPayment: paymentType',
];

it('a form sends no field that the server would drop', () => {
  const dropped = Object.entries(forms).flatMap(([kind, open]) => {
    const spec = open({});
    if (!('fields' in spec)) return [];
    const fields = present(spec.fields);
    const first = firstValues(fields, {});
    const names = Object.keys({ ...sentValues(fields, first), ...spec.fixed, ...spec.automatic?.(first) });
    return names.filter((name) => !Object.hasOwn(schemas[kind]!.entries, name)).map((name) => `${kind}: ${name}`);
  });
  // The match is exact in both directions: a listed name that is no longer dropped fails too. The
  // found names are sorted, so the list has to be kept in that order.
  expect(dropped.toSorted()).toEqual(WORKED_OUT);
});
