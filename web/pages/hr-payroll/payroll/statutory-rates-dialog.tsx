/*
 * Edits the statutory rates as percentages, while they are stored as fractions. The stored rates
 * pass through scaled on their way into the form and again on their way back, with opposite
 * factors. The buttons for the legal defaults only fill the form; nothing is stored until it is
 * submitted, and after that the shared statutoryDefaults resource is invalidated for its other
 * readers.
 */
import type { StatutoryPack, StatutoryRates } from '#contract/hr-payroll/pay-rules.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PercentField } from '#ui/form/number-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { statutoryDefaults } from './payroll-data.ts';

/**
 * Only names in this list pass through scaled, so a rate that is absent here would be neither
 * shown nor saved. The type checker demands every key in NO_RATES but not here.
 */
const RATE_NAMES = ['nssfEmployeeRate', 'nssfEmployerRate', 'sdlRate', 'wcfRate'] as const;

/**
 * null stands for a rate that is not set. JSON keeps a null, whereas it drops a key that is
 * undefined.
 */
type Rates = Record<keyof StatutoryRates, number | null>;

/**
 * Laid underneath the scaled rates so that each name has a value, both in the form and in the
 * request.
 */
const NO_RATES: Rates = { nssfEmployeeRate: null, nssfEmployerRate: null, sdlRate: null, wcfRate: null };

const packs = hrData.list('GET /hr-payroll/statutory/packs', 'packs?', { bare: true });

/** The rates that are set, between fractions and percentages: 0.035 times 100 is 3.5, not 3.5000000000000004. */
function scaled(rates: Partial<Rates>, factor: number): Partial<Rates> {
  return Object.fromEntries(
    RATE_NAMES.flatMap((name) => {
      // The loose comparison catches null and undefined alike and leaves the key out. A rate of 0
      // is a real rate and stays.
      const rate = rates[name];
      // toPrecision returns text, hence the Number around it.
      return rate == null ? [] : [[name, Number((rate * factor).toPrecision(12))]];
    }),
  );
}

function PackButtons({ onLoad }: { onLoad: (percentages: Partial<Rates>) => void }) {
  function applyStatutoryPack({ countryName, defaults }: StatutoryPack) {
    // A rate that the pack lacks is missing from what goes to the form, rather than passed as a
    // blank.
    onLoad(scaled(defaults, 100));
    toast(
      lang(`${countryName} pack loaded — review & Save`, `Viwango vya ${countryName} vimewekwa — kagua kisha Hifadhi`),
      'info',
    );
  }
  return (
    <Loaded resource={packs}>
      {(all) => (
        <Row>
          <span class="muted">{lang('Legal defaults:', 'Viwango vya kisheria:')}</span>
          {all.map((pack) => (
            <Button key={pack.country} size="small" onClick={() => applyStatutoryPack(pack)}>
              {pack.countryName}
            </Button>
          ))}
        </Row>
      )}
    </Loaded>
  );
}

/**
 * A stored 0.1 shows as 10, and a rate that is not stored becomes null, an empty field.
 */
const ratesOf = (stored: Partial<Rates>) => ({ ...NO_RATES, ...scaled(stored, 100) });

/** Resolves once the dialog is open. It does not open without the stored rates, which it would save blanks over. */
export async function openStatutoryRates(): Promise<void> {
  const stored = await forDialog(statutoryDefaults.reload());
  if (!stored) return;
  if (!stored.ok) return toast(failureText(stored), 'error');

  void openFormDialog({
    id: 'statRatesModal',
    messageId: 'sr-err',
    title: lang('Statutory Rates', 'Viwango vya Kisheria'),
    description: lang(
      'For payroll runs made from now on. An empty rate goes back to the legal default.',
      'Kwa mishahara itakayoandaliwa kuanzia sasa. Kiwango kikiachwa wazi kinarudi cha kisheria.',
    ),
    submitLabel: lang('Save Rates', 'Hifadhi Viwango'),
    busyLabel: WORDS.saving(),
    initial: ratesOf(stored.data),
    record: editedSettings(statutoryDefaults, stored.data, ratesOf),
    // The way back: 10 becomes 0.1. A cleared field falls through to the null of NO_RATES, which
    // is how a rate returns to its legal default.
    submit: (values) =>
      hrData.call('PUT /hr-payroll/statutory/defaults', { body: { ...NO_RATES, ...scaled(values, 0.01) } }),
    failure: lang('Failed to save', 'Imeshindwa kuhifadhi'),
    success: lang('Statutory rates saved', 'Viwango vya kisheria vimehifadhiwa'),
    // The payroll form calculates with this same resource, so it must not keep the rates from
    // before the save.
    onSaved: () => statutoryDefaults.invalidate(),
    body: ({ fields, set }) => (
      <>
        <PercentField
          id="sr-nssf-emp"
          label={lang('NSSF employee share', 'NSSF ya mfanyakazi')}
          field={fields.nssfEmployeeRate}
          nullable
        />
        <PercentField
          id="sr-nssf-er"
          label={lang('NSSF employer share', 'NSSF ya mwajiri')}
          field={fields.nssfEmployerRate}
          nullable
        />
        <PercentField id="sr-sdl" label="SDL" field={fields.sdlRate} nullable />
        <PercentField id="sr-wcf" label="WCF" field={fields.wcfRate} nullable />
        <PackButtons onLoad={set} />
      </>
    ),
  });
}
