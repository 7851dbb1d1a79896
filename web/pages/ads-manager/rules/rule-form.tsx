/*
 * Opens the dialog that creates a rule: what to watch, one to four conditions and one proposed
 * action. The initial values give the form its shape, the body draws fields over them, and submit
 * turns them into the request that saves the rule. What to watch is a single flat choice in the
 * form and becomes a level and an id only on submit.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { adsData, campaigns } from '../ads-data.ts';
import { accountOf } from '../campaigns/campaign-columns.tsx';
import { accountOptions, clientNameOf } from '../frame/account-options.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { savedText, worded } from '../frame/failures.ts';
import { ruleActions, ruleMetrics, ruleOperators, ruleSchedules } from './rule-words.ts';

/**
 * A function, so that each added row gets an object of its own. Its keys are the ones the
 * condition columns read, and 24 is among the values of windowOptions.
 */
const newCondition = () => ({ metric: 'spend', operator: '>', value: 0, windowHours: 24 });
/**
 * Goes by the ending of the name, so an action that takes a percentage must end in _budget. The
 * answer decides both whether the percent field shows and whether its value is sent.
 */
const changesBudget = (type: string) => type.endsWith('_budget');

/**
 * Counts in days but stores hours: 7 is saved as 168.
 */
const windowOptions = () =>
  [1, 3, 7, 14, 30].map((days) => ({
    value: days * 24,
    label: days === 1 ? lang('24 hours', 'Saa 24') : lang(counted(days, 'day'), `Siku ${days}`),
  }));

/**
 * Three kinds of value share this list: the word 'all', account options and campaign ids. The
 * groups are for display and are not submitted.
 */
const watchOptions = () => [
  { value: 'all', label: lang('All running campaigns', 'Kampeni zote zinazoendelea') },
  ...accountOptions().map((option) => ({ ...option, group: ADS_WORDS.accounts() })),
  ...(campaigns().data ?? []).map((campaign) => ({
    value: campaign.campaignId,
    label: campaign.name,
    sub: clientNameOf(accountOf(campaign)),
    group: ADS_WORDS.campaigns(),
  })),
];

export function openRuleForm(): void {
  // Each word serves as a column header and as the aria-label of the cells below it, so the two
  // stay the same. Inside this function window is such a word, not the browser's global.
  const [metric, comparison, value, window] = [
    lang('Figure', 'Kipimo'),
    lang('Comparison', 'Ulinganisho'),
    lang('Value', 'Thamani'),
    lang('Over', 'Ndani ya'),
  ];
  void openFormDialog({
    title: lang('New rule', 'Kanuni mpya'),
    description: lang(
      'A rule only proposes. Nothing changes until someone approves.',
      'Kanuni hupendekeza tu. Hakuna kinachobadilika hadi mtu aidhinishe.',
    ),
    size: 'large',
    initial: {
      name: '',
      entityId: 'all',
      schedule: 'continuous',
      conditions: [newCondition()],
      type: 'pause',
      percent: 20,
    },
    // values holds the current input, so the percent field comes and goes as the action type
    // changes.
    body: ({ fields, values }) => (
      <>
        <TextField field={fields.name} label={WORDS.name()} required wide />
        <SelectField field={fields.entityId} label={lang('Watch', 'Fuatilia')} options={watchOptions()} />
        <SelectField field={fields.schedule} label={lang('Check', 'Kagua')} options={ruleSchedules.options()} />
        <RowsField
          field={fields.conditions}
          label={lang('IF', 'IKIWA')}
          wide
          minRows={1}
          maxRows={4}
          newRow={newCondition}
          addLabel={lang('Add condition', 'Ongeza sharti')}
          columns={[
            {
              header: metric,
              cell: (row) => <SelectField field={row.metric} aria-label={metric} options={ruleMetrics.options()} />,
            },
            {
              header: comparison,
              cell: (row) => (
                <SelectField field={row.operator} aria-label={comparison} options={ruleOperators.options()} />
              ),
            },
            { header: value, cell: (row) => <NumberField field={row.value} aria-label={value} min={0} /> },
            {
              header: window,
              cell: (row) => <SelectField field={row.windowHours} aria-label={window} options={windowOptions()} />,
            },
          ]}
        />
        <FieldSet legend={lang('THEN', 'BASI')}>
          <SelectField field={fields.type} label={lang('Propose to', 'Pendekeza')} options={ruleActions.options()} />
          {changesBudget(values.type) && (
            <NumberField field={fields.percent} label={lang('By', 'Kwa')} suffix="%" min={1} max={99} required />
          )}
        </FieldSet>
      </>
    ),
    submit({ name, entityId, schedule, conditions, type, percent }) {
      // An id found among the campaigns is a campaign; the rest go out at account level, so 'all'
      // is sent as an account scope with entityId 'all'.
      const level = campaigns().data?.some(({ campaignId }) => campaignId === entityId) ? 'campaign' : 'account';
      // percent starts at 20 even when its field is hidden, so it is withheld here for other
      // actions: 'pause' carries no value.
      const actions = [{ type, value: changesBudget(type) ? percent : undefined }];
      return worded(
        adsData.call('POST /ads-manager/rules', {
          body: { name, scope: { level, entityId }, schedule, mode: 'manual', conditions, actions },
        }),
      );
    },
    success: savedText(),
  });
}
