/*
 * Edits the lending policy: approval limits by level, pricing, fees, credit limits, and provisions
 * with write-off. One list of keys drives the numbers in both directions: they are read from the
 * settings into nullable boxes, and boxes left empty are filled with defaults when the patch is
 * made. Limits differ from the other numbers in that a stored 0 is shown as an empty box. The
 * `box` helper gives the number fields their shared props, so the placeholder follows the same
 * distinction.
 */
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { lang } from '#core/language.ts';
import { settingText } from '#core/tenant-settings.ts';
import { approvalLevels, interestMethods } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { type PanelProps, storedNumbers, useSettingsForm } from './settings-form.ts';

/**
 * Each key here is loaded, typed as `NumberKey` and given a default on saving. A new numeric
 * policy has to be added to this list before `box` will accept its key.
 */
const NUMBERS = [
  'mfPolicyLoanOfficerMax',
  'mfPolicyBranchManagerMax',
  'mfPolicyCreditCommitteeMax',
  'mfPolicyDirectorMax',
  'mfPolicyBoardRequiredAbove',
  'mfPolicyMaxLoanCycles',
  'mfPolicyDefaultRate',
  'mfPolicyProcessingFee',
  'mfPolicyLatePenalty',
  'mfPolicyRestructuringFee',
  'mfPolicyRecoveryFee',
  'mfPolicyLtvMax',
  'mfPolicyDtiMax',
  'mfPolicyGracePeriodDays',
  'mfProvisionCurrent',
  'mfProvisionEsm',
  'mfProvisionSubstandard',
  'mfProvisionDoubtful',
  'mfProvisionLoss',
  'mfAutoWriteoffDays',
] as const;

/**
 * Kept apart from the other limits because these five together decide whether the warning about
 * loan officers is shown.
 */
const LEVEL_LIMITS = [
  'mfPolicyLoanOfficerMax',
  'mfPolicyBranchManagerMax',
  'mfPolicyCreditCommitteeMax',
  'mfPolicyDirectorMax',
  'mfPolicyBoardRequiredAbove',
] as const;

/** A stored 0 is no limit, and shows as one. */
const LIMITS: readonly NumberKey[] = [...LEVEL_LIMITS, 'mfPolicyMaxLoanCycles', 'mfPolicyLtvMax', 'mfPolicyDtiMax'];

/**
 * Derived from the list, so a misspelt key in `LIMITS` or in a call of `box` fails type checking.
 * Being a type, it can be used above its own declaration.
 */
type NumberKey = (typeof NUMBERS)[number];

/**
 * Other numbers keep their 0, since there it is a real value: 0 days for the write-off stays
 * visible as 0, which the hint under that box explains.
 */
function shownNumbers(stored: PanelProps['settings']) {
  const numbers = storedNumbers(stored, NUMBERS);
  // `||=` replaces 0 and leaves null as null. A stored 0 for `mfPolicyDirectorMax` becomes an
  // empty box, while 5,000,000 stays as it is.
  for (const key of LIMITS) numbers[key] ||= null;
  return numbers;
}

/**
 * Asks `policyNumber` with nothing stored, so the placeholder and the saved fallback come from the
 * same source as the policy itself and need no second table here.
 */
const defaultOf = (key: NumberKey) => policyNumber(undefined, key);

/**
 * The filled-in numbers are spread after `values`, so they replace the nulls of empty boxes; in
 * the other order the nulls would win. `??` lets a typed 0 through, so clearing the late penalty
 * saves its default while typing 0 saves 0. The two choices are stored as text and start at
 * `flat_rate` and `no` when nothing is saved.
 */
export function PolicyPanel({ settings }: PanelProps) {
  const form = useSettingsForm(
    settings,
    (stored) => ({
      ...shownNumbers(stored),
      mfPolicyInterestMethod: settingText(stored, 'mfPolicyInterestMethod') || 'flat_rate',
      mfPolicyInsuranceRequired: settingText(stored, 'mfPolicyInsuranceRequired') || 'no',
    }),
    (values) => ({ ...values, ...Object.fromEntries(NUMBERS.map((key) => [key, values[key] ?? defaultOf(key)])) }),
    lang('Policies saved!', 'Sera zimehifadhiwa!'),
  );
  const { fields } = form;
  // Makes the props that the money, percent and number fields share. An empty box says "No limit"
  // for a limit and shows the default for any other number. `as const` keeps `nullable` as the
  // literal `true` instead of widening it to boolean.
  const box = (key: NumberKey, label: string) =>
    ({
      label,
      nullable: true,
      placeholder: LIMITS.includes(key) ? lang('No limit', 'Bila kikomo') : String(defaultOf(key)),
      field: fields[key],
    }) as const;
  // Looks at the form's current values, so the warning goes away once one of the five amounts is
  // typed, even before saving. Null and 0 both count as no limit. Loan cycles and the two ratios
  // have no say, as they do not restrict who approves.
  const isOpenToOfficers = LEVEL_LIMITS.every((key) => !fields[key].value);

  return (
    <Card>
      <Form form={form} columns={1}>
        <FieldSet
          legend={lang('The most that each level may approve', 'Kiasi cha juu ambacho kila ngazi inaidhinisha')}
          description={
            isOpenToOfficers &&
            lang(
              'While no limit is set, every loan officer may approve any amount, also of an application that they filed themselves.',
              'Bila kikomo chochote, kila afisa mikopo anaweza kuidhinisha kiasi chochote, hata cha ombi aliloliwasilisha mwenyewe.',
            )
          }
          columns={3}
        >
          <MoneyField {...box('mfPolicyLoanOfficerMax', approvalLevels.label('loan_officer'))} />
          <MoneyField {...box('mfPolicyBranchManagerMax', approvalLevels.label('branch_manager'))} />
          <MoneyField {...box('mfPolicyCreditCommitteeMax', approvalLevels.label('credit_committee'))} />
          <MoneyField {...box('mfPolicyDirectorMax', approvalLevels.label('director'))} />
          <MoneyField
            {...box('mfPolicyBoardRequiredAbove', lang('Board approves above', 'Bodi huidhinisha zaidi ya'))}
          />
        </FieldSet>
        <FieldSet legend={lang('Pricing of new products', 'Gharama za bidhaa mpya')} columns={3}>
          <PercentField {...box('mfPolicyDefaultRate', lang('Interest a year', 'Riba kwa mwaka'))} max={1200} />
          <SelectField<string>
            label={lang('Interest method', 'Njia ya kukokotoa riba')}
            options={interestMethods.options()}
            field={fields.mfPolicyInterestMethod}
          />
          <PercentField {...box('mfPolicyProcessingFee', lang('Processing fee', 'Ada ya maombi'))} />
          <PercentField {...box('mfPolicyLatePenalty', lang('Late penalty', 'Faini ya kuchelewa'))} />
          <NumberField
            {...box('mfPolicyGracePeriodDays', lang('Days of grace', 'Siku za neema'))}
            whole
            min={0}
            max={365}
          />
        </FieldSet>
        <FieldSet legend={lang('Fees on every product', 'Ada kwa kila bidhaa')} columns={3}>
          <PercentField {...box('mfPolicyRestructuringFee', lang('Restructuring fee', 'Ada ya kurekebisha'))} />
          <PercentField {...box('mfPolicyRecoveryFee', lang('Recovery fee', 'Ada ya ukusanyaji'))} />
        </FieldSet>
        <FieldSet legend={lang('Credit limits', 'Vikomo vya mikopo')} columns={3}>
          <NumberField
            {...box('mfPolicyMaxLoanCycles', lang('Loan cycles a client', 'Mizunguko ya mikopo kwa mteja'))}
            whole
            min={0}
          />
          <PercentField
            {...box('mfPolicyLtvMax', lang('Loan to collateral value', 'Mkopo kwa thamani ya dhamana'))}
            max={1000}
          />
          <PercentField {...box('mfPolicyDtiMax', lang('Debt to income', 'Deni kwa kipato'))} />
          <SelectField<string>
            label={lang('Insurance required', 'Bima inahitajika')}
            options={[
              { value: 'no', label: WORDS.no() },
              { value: 'yes', label: WORDS.yes() },
            ]}
            field={fields.mfPolicyInsuranceRequired}
          />
        </FieldSet>
        <FieldSet legend={lang('Provisions and write-off', 'Tengo na kufuta madeni')} columns={3}>
          <PercentField {...box('mfProvisionCurrent', lang('Current', 'Inayolipwa vizuri'))} />
          <PercentField {...box('mfProvisionEsm', lang('Especially mentioned', 'Ya kuangaliwa'))} />
          <PercentField {...box('mfProvisionSubstandard', lang('Substandard', 'Chini ya kiwango'))} />
          <PercentField {...box('mfProvisionDoubtful', lang('Doubtful', 'Yenye shaka'))} />
          <PercentField {...box('mfProvisionLoss', lang('Loss', 'Hasara'))} />
          <NumberField
            {...box('mfAutoWriteoffDays', lang('Write off after (days late)', 'Futa baada ya (siku za kuchelewa)'))}
            hint={lang('0 means never.', '0 maana yake mkopo haufutwi kamwe.')}
            whole
            min={0}
          />
        </FieldSet>
      </Form>
    </Card>
  );
}
