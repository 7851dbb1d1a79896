/*
 * Builds the dialogs that create and edit a loan product. Both share `productForm`, which supplies
 * the fields, the check of limits and the failure texts, and differ in their starting values and
 * request. `productValues` turns a product or the lender's policy into form values, and
 * `productInput` turns those back into a request body. While the form is open, the pricing section
 * derives its hints and cost summary from the current values.
 */
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { propertyKinds } from '#features/microfinance/client-terms.ts';
import { durationUnits, frequencies, interestMethods } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { withEditReason } from '../ask-reason.tsx';
import { errorAndReason, lendingData, products } from '../lending-data.ts';
import { botNotes } from './bot-notes.ts';
import {
  costSummary,
  isInShillings,
  policyFeesLine,
  policyPricing,
  productInput,
  type ProductValues,
  productValues,
} from './product-values.ts';

const productTypes = vocabulary({
  business: ['Business loan', 'Mkopo wa biashara'],
  salary: ['Salary loan', 'Mkopo wa mshahara'],
  group: ['Group loan', 'Mkopo wa kikundi'],
  agriculture: ['Farm loan', 'Mkopo wa kilimo'],
  asset: ['Asset loan', 'Mkopo wa mali'],
  emergency: ['Emergency loan', 'Mkopo wa dharura'],
});

const rateUnits = vocabulary({ month: ['Per month', 'Kwa mwezi'], year: ['Per year', 'Kwa mwaka'] });

/**
 * The empty key stands for no charge. `Charge` tests for it to switch off the amount, so it must
 * stay empty here and in `penaltyTypes`.
 */
const chargeTypes = vocabulary({
  '': ['None', 'Hakuna'],
  percentage: ['Percent of the loan', 'Asilimia ya mkopo'],
  flat: ['Fixed amount', 'Kiasi kisichobadilika'],
});

const feeCollections = vocabulary({
  upfront: ['Withheld from the payout', 'Hukatwa wakati wa kutoa'],
  amortized: ['Spread over the instalments', 'Hugawanywa kwenye marejesho'],
});

/**
 * The keys are the stored values and the words only their labels. Whether an amount is in
 * shillings or percent is decided from the key by `isInShillings`.
 */
const penaltyTypes = vocabulary({
  '': ['None', 'Hakuna'],
  flat: ['Fixed, once', 'Kiasi maalum, mara moja'],
  flat_per_installment: ['Fixed, each late instalment', 'Kiasi maalum kwa kila rejesho'],
  percentage_arrears: ['Percent of arrears a month', 'Asilimia ya deni kwa mwezi'],
  percentage_principal: ['Percent of late principal a month', 'Asilimia ya mtaji uliochelewa kwa mwezi'],
});

/**
 * `fields` are what the controls write to, and `values` are the current contents, read to decide
 * what else to show.
 */
interface SectionProps {
  fields: Fields<ProductValues>;
  values: ProductValues;
}

/**
 * Joins two form fields that belong together: `type` says how the charge is worked out and `value`
 * holds its number. The type parameter keeps the options and the field to the same set of keys.
 */
interface ChargeProps<Type extends string> {
  label: string;
  hint?: string | undefined;
  options: Option<Type>[];
  type: Field<Type>;
  valueLabel: string;
  value: Field<number | null>;
}

/** Shillings or percent, as its type says: 2% is no TSh 2. */
function Charge<Type extends string>({ label, hint, options, type, valueLabel, value }: ChargeProps<Type>) {
  // This is the unit of the type now on screen, and the change handler below compares the newly
  // chosen type with it.
  const inShillings = isInShillings(type.value);
  const Control = inShillings ? MoneyField : PercentField;
  return (
    <>
      <SelectField
        label={label}
        hint={hint}
        options={options}
        field={type}
        onChange={(chosen) => {
          // Clears the number only when the unit changes. A 2 entered as a percentage is dropped
          // on moving to a fixed amount, where it would read as two shillings, but is kept between
          // two types of the same unit.
          if (isInShillings(chosen) !== inShillings) value.value = null;
        }}
      />
      <Control label={valueLabel} nullable required={type.value !== ''} disabled={!type.value} field={value} />
    </>
  );
}

/**
 * Each field here checks only its own number. That the largest is not below the smallest is
 * checked by `validate`, which sees both. The unit of the term is chosen apart from how often the
 * loan is repaid.
 */
function Limits({ fields }: SectionProps) {
  return (
    <FieldSet legend={lang('Amount and term', 'Kiasi na muda')} columns={3}>
      <MoneyField label={lang('Smallest loan', 'Mkopo wa chini')} nullable required field={fields.minAmount} />
      <MoneyField label={lang('Largest loan', 'Mkopo wa juu')} nullable required min={1} field={fields.maxAmount} />
      <SelectField
        label={lang('Repaid', 'Hurejeshwa')}
        options={frequencies.options()}
        field={fields.repaymentFrequency}
      />
      <NumberField
        label={lang('Shortest term', 'Muda wa chini')}
        nullable
        required
        whole
        min={1}
        field={fields.minDuration}
      />
      <NumberField
        label={lang('Longest term', 'Muda wa juu')}
        nullable
        required
        whole
        min={1}
        field={fields.maxDuration}
      />
      <SelectField
        label={lang('Counted in', 'Kipimo cha muda')}
        options={durationUnits.options()}
        field={fields.durationUnit}
      />
    </FieldSet>
  );
}

/**
 * A rate needs its unit to mean anything: 3 per month comes to 36 over twelve months, while 3 per
 * year stays 3. The unit is therefore required along with the number.
 */
function Pricing({ fields, values }: SectionProps) {
  // Worked out on every render from the current values, so the hints and the summary follow what
  // is being typed.
  const notes = botNotes(values);
  // Takes the lender's settings as well as the form's values. If no summary comes back, the notice
  // is left out, and its conditional line appears only when there is one.
  const summary = costSummary(values, tenantSettings.data);
  return (
    <FieldSet legend={lang('Pricing', 'Gharama')} description={policyFeesLine(tenantSettings.data)} columns={3}>
      <PercentField
        label={lang('Interest rate', 'Kiwango cha riba')}
        nullable
        required
        max={1200}
        field={fields.rate}
      />
      <SelectField
        label={lang('Rate is', 'Riba ni')}
        required={lang('Choose a month or a year.', 'Chagua mwezi au mwaka.')}
        options={rateUnits.options()}
        field={fields.rateUnit}
      />
      <SelectField
        label={lang('Interest method', 'Njia ya kukokotoa riba')}
        hint={notes.interestMethod}
        options={interestMethods.options()}
        field={fields.interestMethod}
      />
      <Charge
        label={lang('Processing fee', 'Ada ya maombi')}
        hint={notes.processingFeeType}
        options={chargeTypes.options()}
        type={fields.processingFeeType}
        valueLabel={lang('Fee value', 'Kiwango cha ada')}
        value={fields.processingFeeValue}
      />
      <SelectField
        label={lang('Fee collection', 'Ukusanyaji wa ada')}
        hint={notes.feeCollectionMethod}
        options={feeCollections.options()}
        field={fields.feeCollectionMethod}
      />
      <Charge
        label={lang('Late penalty', 'Faini ya kuchelewa')}
        hint={notes.penaltyType}
        options={penaltyTypes.options()}
        type={fields.penaltyType}
        valueLabel={lang('Penalty value', 'Kiwango cha faini')}
        value={fields.penaltyValue}
      />
      <NumberField
        label={lang('Days of grace', 'Siku za neema')}
        nullable
        whole
        min={0}
        max={365}
        field={fields.penaltyGraceDays}
      />
      {summary && (
        <Notice>
          <strong>{summary.onTime}</strong> {summary.parts}
          {summary.conditional && <div>{summary.conditional}</div>}
        </Notice>
      )}
    </FieldSet>
  );
}

/**
 * Uses the same `Charge` pair as the processing fee, so a change of unit empties these amounts
 * too. No hints from `botNotes` apply here.
 */
function OutsideCosts({ fields }: SectionProps) {
  return (
    <FieldSet
      legend={lang('Insurance and legal costs', 'Gharama za bima na sheria')}
      description={lang('Paid to others, and disclosed to the client.', 'Hulipwa kwa wengine, na mteja huelezwa.')}
      columns={4}
    >
      <Charge
        label={lang('Insurance', 'Bima')}
        options={chargeTypes.options()}
        type={fields.insuranceFeeType}
        valueLabel={lang('Insurance value', 'Kiwango cha bima')}
        value={fields.insuranceFeeValue}
      />
      <Charge
        label={lang('Legal costs', 'Gharama za sheria')}
        options={chargeTypes.options()}
        type={fields.legalFeeType}
        valueLabel={lang('Legal costs value', 'Kiwango cha gharama za sheria')}
        value={fields.legalFeeValue}
      />
    </FieldSet>
  );
}

/**
 * Shows the details of collateral and guarantors only while their switch is on. Switching off
 * hides the field but does not clear it here, so its choices are back when the switch is turned on
 * again.
 */
function ApprovalAndSecurity({ fields, values }: SectionProps) {
  // Both limits may be left empty, and the placeholder tells the user that an empty one follows
  // the policy.
  const placeholder = lang('As in the policy', 'Kama ilivyo kwenye sera');
  return (
    <FieldSet legend={lang('Approval and security', 'Idhini na dhamana')}>
      <MoneyField
        label={lang('Loan officer limit', 'Kikomo cha afisa mikopo')}
        nullable
        placeholder={placeholder}
        field={fields.loanOfficerLimit}
      />
      <MoneyField
        label={lang('Branch manager limit', 'Kikomo cha meneja wa tawi')}
        nullable
        placeholder={placeholder}
        field={fields.branchManagerLimit}
      />
      <SwitchField label={lang('Collateral required', 'Dhamana inahitajika')} wide field={fields.requiresCollateral} />
      {values.requiresCollateral && (
        <CheckboxGroupField<string>
          label={lang('Accepted kinds', 'Aina zinazokubalika')}
          hint={lang('Tick none to accept any.', 'Usipochagua, aina yoyote inakubalika.')}
          options={propertyKinds.options()}
          field={fields.collateralTypes}
        />
      )}
      <SwitchField
        label={lang('Guarantors required', 'Wadhamini wanahitajika')}
        wide
        field={fields.requiresGuarantor}
      />
      {values.requiresGuarantor && (
        <NumberField
          label={lang('Minimum guarantors', 'Idadi ya chini ya wadhamini')}
          whole
          min={1}
          max={20}
          field={fields.minGuarantors}
        />
      )}
    </FieldSet>
  );
}

/**
 * Passed to the dialog as its `body`. The sections get the same two objects, so a value changed in
 * one can affect what another shows.
 */
function productFields({ fields, values }: SectionProps) {
  const section = { fields, values };
  return (
    <>
      <TextField label={WORDS.name()} required field={fields.name} />
      <SelectField<string> label={WORDS.type()} options={productTypes.options()} field={fields.productType} />
      <TextField label={WORDS.description()} wide field={fields.description} />
      <Limits {...section} />
      <Pricing {...section} />
      <OutsideCosts {...section} />
      <ApprovalAndSecurity {...section} />
    </>
  );
}

/**
 * Puts the error on the upper field of each pair. With a smallest loan of 100,000, a largest of
 * 50,000 is refused and one of 100,000 passes.
 */
function validate({ minAmount, maxAmount, minDuration, maxDuration }: ProductValues) {
  // An empty maximum gives no error here, as the field itself is required. An empty minimum counts
  // as 0, so a maximum can be typed first.
  const tooLow = (least: number | null, most: number | null) =>
    most !== null && most < (least ?? 0) && lang('This is below the minimum.', 'Hiki ni chini ya kiwango cha chini.');
  return { maxAmount: tooLow(minAmount, maxAmount), maxDuration: tooLow(minDuration, maxDuration) };
}

/**
 * A function, so the failure texts are made afresh for each dialog. `as const` keeps `size` as the
 * literal 'large' instead of any string.
 */
const productForm = () => ({ size: 'large', validate, failure: errorAndReason(), body: productFields }) as const;

export async function newProduct(): Promise<LoanProduct | undefined> {
  // The settings must be there before the form opens, because its starting prices come from them.
  // If loading them does not succeed, no dialog opens and the caller gets undefined.
  if (!(await forDialog(tenantSettings.load()))) return undefined;
  return openFormDialog({
    ...productForm(),
    title: lang('New loan product', 'Bidhaa mpya ya mkopo'),
    submitLabel: lang('Save Product', 'Hifadhi Bidhaa'),
    initial: productValues(policyPricing(tenantSettings.data)),
    // The acting user is read at the moment of saving and goes along as the creator, which an edit
    // does not send.
    submit: (values) =>
      lendingData.call('POST /mf/products', { body: { ...productInput(values), createdByUserId: actingUserId() } }),
    success: lang('Product saved!', 'Bidhaa imehifadhiwa!'),
  });
}

/**
 * Starts from the product's own values and not from the policy, so opening the dialog does not
 * bring in the lender's present prices.
 */
export function editProduct(product: LoanProduct) {
  // The id is taken from the product as opened and goes into the request's path, since it is not
  // among the fields the user can change.
  const { productId, name } = product;
  return openFormDialog({
    ...productForm(),
    title: lang('Edit loan product', 'Hariri bidhaa ya mkopo'),
    description: lang(
      'Loans already paid out keep their terms.',
      'Mikopo ambayo imeshatolewa inabaki na masharti yake.',
    ),
    submitLabel: lang('Save Changes', 'Hifadhi Mabadiliko'),
    initial: productValues(product),
    record: editedRecord(products, 'productId', product, productValues),
    submit: withEditReason(lang(`product ${name}`, `bidhaa ${name}`), (values, editReason) =>
      lendingData.call('PUT /mf/products/:productId', {
        bare: true,
        params: { productId },
        body: { ...productInput(values), editReason },
      }),
    ),
    success: lang('Product updated!', 'Bidhaa imesasishwa!'),
  });
}
