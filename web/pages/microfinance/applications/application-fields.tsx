/*
 * Holds the fields that filing and editing a loan application have in common, and the conversions
 * between a stored application, the form's values and a request body. applicationValues fills the
 * form and applicationInput turns it back into what is sent. As the member picks a client and a
 * product, notices tell of obstacles to lending and estimate the repayment from the current
 * values. Passing a saved application switches on the editing rules: a closed one keeps only its
 * purpose open.
 */
import type { ApplicationInput } from '#contract/microfinance/applications/application-requests.ts';
import { isClosed } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { durationUnits, purposes } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Fields } from '#ui/form/field.ts';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { FieldModes } from '#ui/form/use-control.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { present } from '#ui/present.ts';
import { ActionButton } from '#ui/screen/screen-actions.tsx';
import { mfCan } from '../access.ts';
import { kycAction, unblacklistAction } from '../clients/client-actions.ts';
import { formModes } from '../form-field-modes.ts';
import { clients, lendingData, products } from '../lending-data.ts';
import { productName } from '../names.ts';
import { ClientField, GroupField, groupOption } from '../pickers/record-pickers.tsx';
import { monthlyRate } from '../products/product-words.ts';
import { repaymentEstimate, termsLine, termsWarnings } from './terms-estimate.ts';

/**
 * Stands in the product list as an option without being a product id. ProductSelect's choose
 * catches it, so it never reaches the productId field.
 */
const NEW_PRODUCT = '__new__';
/**
 * The duration of an application that has none yet, paired with the unit 'months' in
 * applicationValues.
 */
const USUAL_MONTHS = 12;

/**
 * The form keeps "no group" as an empty string where the request wants null. The signed form is
 * held here as files, but is left out of the request body and stored by a call of its own.
 */
export type ApplicationValues = Omit<ApplicationInput, 'groupId'> & { groupId: string; signedForm: File[] };

/**
 * An empty object gives the starting values of a new application: amount 0, 12 months, purpose
 * 'business'. The 0 lies below the amount field's minimum of 1, so it cannot pass for an amount
 * entered. Signed files start empty even for a stored application, so whatever is in there was
 * added in this form.
 */
export function applicationValues(application: Partial<LoanApplication>): ApplicationValues {
  return {
    clientId: application.clientId ?? '',
    groupId: application.groupId ?? '',
    productId: application.productId ?? '',
    requestedAmount: application.requestedAmount ?? 0,
    requestedDuration: application.requestedDuration ?? USUAL_MONTHS,
    requestedDurationUnit: application.requestedDurationUnit ?? 'months',
    purposeCategory: application.purposeCategory ?? 'business',
    purpose: application.purpose ?? '',
    signedForm: [],
  };
}

/**
 * Picks its fields by name, so extras such as signedForm, guarantors and collateral stay out of
 * the body. An empty groupId becomes null, and ' buy stock ' becomes 'buy stock'. The editor
 * compares two results as JSON, so the key order must not depend on the values.
 */
export function applicationInput(values: ApplicationValues): ApplicationInput {
  const { clientId, productId, requestedAmount, requestedDuration, requestedDurationUnit, purposeCategory } = values;
  const terms = { clientId, productId, requestedAmount, requestedDuration, requestedDurationUnit };
  return { ...terms, groupId: values.groupId || null, purposeCategory, purpose: values.purpose.trim() };
}

/**
 * Undefined while the products have not loaded, as well as for an empty or unknown id. Callers
 * have to cope with that.
 */
export function productOf({ productId }: { productId: string }): LoanProduct | undefined {
  return products.data?.find((product) => product.productId === productId);
}

/**
 * The client form is imported when someone asks for a new client, with the typed text handed on.
 * If forDialog yields nothing, so does this, and no option is created.
 */
const newClientOption = async (typed: string) =>
  (await forDialog(import('../clients/client-form.tsx')))?.newClientOption(typed);

/**
 * Waits twice: for the import and then for the new group. Giving up in either place returns no
 * option; otherwise the group is shaped like the picker's other options.
 */
async function newGroupOption(typed: string) {
  const group = await (await forDialog(import('../groups/group-form.tsx')))?.newGroup(typed);
  return group && groupOption(group);
}

/**
 * Loans are counted whatever their status, and the rows are matched to the client again after the
 * query. With a limit of 2, one loan shows nothing and two or more show the warning. Nothing
 * appears until the loans have loaded.
 */
function CycleNotice({ clientId, most }: { clientId: string; most: number }) {
  const lent = lendingData.useList('GET /mf/loans', 'loans?', { query: { clientId } }).data;
  if (!lent || lent.filter((loan) => loan.clientId === clientId).length < most) return null;
  return (
    <Notice tone="warning">
      {lang(
        `The lending policy allows a client ${counted(most, 'loan')}.`,
        `Sera ya mikopo inaruhusu mteja mikopo ${most}.`,
      )}
    </Notice>
  );
}

/** Whom the server lends nothing to is told before the rest is filled in. */
function BorrowerNotice({ clientId }: { clientId: string }) {
  useFresh(clients);
  const client = clients.data?.find((row) => row.clientId === clientId);
  if (!client) return null;
  // A blacklisted or KYC-pending client gets that notice alone. The loan count is looked at just
  // for the others, which spares a request whose answer would not matter yet.
  const isBlacklisted = client.status === 'blacklisted';
  if (!isBlacklisted && client.status !== 'pending_kyc') {
    // A limit of 0 means that no limit is announced. The key gives each client a fresh
    // CycleNotice, so nothing is carried over from the client picked before.
    const most = policyNumber(tenantSettings.data, 'mfPolicyMaxLoanCycles');
    return most > 0 ? <CycleNotice key={clientId} clientId={clientId} most={most} /> : null;
  }
  // There may be no action to offer, for which the notice below allows: it then stands without a
  // button.
  const remedy = isBlacklisted ? unblacklistAction(client) : kycAction(client);
  return (
    <Notice tone="warning" actions={remedy && <ActionButton action={remedy} size="small" />}>
      {isBlacklisted
        ? lang('This client is on the blacklist.', 'Mteja huyu yuko kwenye orodha nyeusi.')
        : lang("Approve this client's KYC first.", 'Idhinisha KYC ya mteja huyu kwanza.')}
    </Notice>
  );
}

interface ApplicationFieldsProps {
  fields: Fields<ApplicationValues>;
  values: ApplicationValues;
  /** The application being edited. */
  saved?: LoanApplication;
}

function ProductSelect({ fields, saved, disabled }: ApplicationFieldsProps & { disabled: boolean }) {
  const state = products.state.value;
  const active = (products.data ?? []).filter(({ isActive }) => isActive);
  // Inactive products are not offered, except the one the saved application already has. Without
  // that entry the select would hold a value with no option to show for it. Creating a product is
  // offered only to those who may manage products.
  const options = present([
    ...active.map((product) => ({ value: product.productId, label: `${product.name} · ${monthlyRate(product)}` })),
    saved &&
      !active.some(({ productId }) => productId === saved.productId) && {
        value: saved.productId,
        label: productName(saved) + lang(' (inactive)', ' (haitumiki)'),
      },
    mfCan('manage_products') && { value: NEW_PRODUCT, label: lang('+ New loan product', '+ Bidhaa mpya ya mkopo') },
  ]);

  // Sets two fields at once, which is why the select takes value and onChange here instead of a
  // field. Leaving the new-product form without a product returns early and keeps the earlier
  // choice.
  async function choose(value: string) {
    const chosen =
      value === NEW_PRODUCT ? await (await import('../products/product-form.tsx')).newProduct() : { productId: value };
    if (!chosen) return;
    fields.productId.value = chosen.productId;
    // Its term is told in this unit, so "12" of a weekly loan are no months.
    fields.requestedDurationUnit.value = productOf(chosen)?.durationUnit ?? fields.requestedDurationUnit.value;
  }

  return (
    <SelectField<string>
      label={lang('Loan product', 'Bidhaa ya mkopo')}
      placeholder={lang('Select a product', 'Chagua bidhaa')}
      required
      wide
      disabled={disabled}
      error={state.status === 'failed' && failureText(state.failure)}
      options={options}
      value={fields.productId.value}
      onChange={(value) => void choose(value)}
    />
  );
}

/**
 * Worked out anew from the current values on each render, so the estimate follows the amount and
 * duration as they are typed. Warnings only colour the notice and add a line; they do not block
 * the form.
 */
function Terms({ values }: { values: ApplicationValues }) {
  const product = productOf(values);
  if (!product) return null;
  const estimate = repaymentEstimate(product, values);
  const warnings = termsWarnings(product, values);
  return (
    <Notice tone={warnings ? 'warning' : 'info'} title={estimate}>
      <div>{termsLine(product)}</div>
      {warnings && <strong>{warnings}</strong>}
    </Notice>
  );
}

export function ApplicationFields(props: ApplicationFieldsProps) {
  const { fields, values, saved } = props;
  // A new application has no saved one and is never locked. For a closed one the two purpose
  // fields at the end ignore this flag, matching the patch that saveEdit sends.
  const disabled = saved !== undefined && isClosed(saved);
  // The stored name fits only while the stored client is still picked. Kept after a change, it
  // would label the new client with the former one's name.
  const storedName = values.clientId === saved?.clientId ? saved.clientName : undefined;
  return (
    <FieldModes.Provider value={formModes.value.application}>
      <ClientField
        required
        disabled={disabled}
        valueLabel={storedName}
        create={newClientOption}
        field={fields.clientId}
      />
      {!disabled && <BorrowerNotice clientId={values.clientId} />}
      <GroupField
        label={
          formModes.value.application.groupId === 'required'
            ? lang('Group', 'Kikundi')
            : lang('Group (optional)', 'Kikundi (si lazima)')
        }
        disabled={disabled}
        create={newGroupOption}
        field={fields.groupId}
      />
      <ProductSelect {...props} disabled={disabled} />
      <FormGrid columns={3}>
        <MoneyField label={WORDS.amount()} required whole min={1} disabled={disabled} field={fields.requestedAmount} />
        <NumberField
          label={lang('Duration', 'Muda')}
          required
          whole
          min={1}
          disabled={disabled}
          field={fields.requestedDuration}
        />
        <SelectField
          label={lang('Counted in', 'Kipimo cha muda')}
          disabled={disabled}
          options={durationUnits.options()}
          field={fields.requestedDurationUnit}
        />
      </FormGrid>
      <Terms values={values} />
      <SelectField label={lang('Purpose', 'Lengo')} options={purposes.options()} field={fields.purposeCategory} />
      <TextField label={lang("In the applicant's words", 'Kwa maneno ya mwombaji')} field={fields.purpose} />
    </FieldModes.Provider>
  );
}
