/*
 * Handles payment claims on a project: recording one, viewing its certificate, certifying it, and
 * asking the reason for a rejection. A new claim first reads the priced items and then sums the
 * quantities of earlier claims; from there on, items, measured, claimed and certified are parallel
 * arrays joined by position, so their order must not change while the dialog is open. Viewing and
 * certifying both read the claim afresh, because the listed one may lack its lines or be out of
 * date. The same figures block shows a preview before saving and the stored amounts afterwards.
 */
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { standardTaxRate } from '#contract/inventory/charged-tax.ts';
import { sumBy } from '#contract/money.ts';
import {
  type BoqItem,
  type Claim,
  type ClaimFigures,
  claimFigures,
  type ClaimLine,
  valueOfWork,
} from '#contract/teamwork/project-money.ts';
import { projectName } from '#contract/teamwork/project-name.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { tenant } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { figureColumn, money, qty } from '../project-columns.tsx';
import { given, refusedAs } from '../project-forms.tsx';
import { decisions, PROJECT_WORDS } from '../project-terms.ts';

/**
 * Accepts computed figures as well as a whole claim, which carries the same amounts. The VAT row
 * is left out when the amount is zero or absent, while the other rows stay even at zero.
 */
function Figures({ figures }: { figures: ClaimFigures }) {
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Gross', 'Jumla ghafi'), value: money(figures.grossThisPeriod) },
        { label: PROJECT_WORDS.retention(), value: money(figures.retentionAmount) },
        ...(figures.vatAmount ? [{ label: 'VAT', value: money(figures.vatAmount) }] : []),
        { label: lang('WHT', 'Kodi ya zuio'), value: money(figures.whtAmount) },
        { label: lang('Net payable', 'Kiasi cha kulipwa'), value: money(figures.netPayable), strong: true },
      ]}
    />
  );
}

/** How much of each item has been claimed so far, and how much of that is certified, in the order of the items. */
async function readSoFar(
  project: Project,
  items: readonly BoqItem[],
): Promise<Result<{ claimed: number[]; certified: number[] }>> {
  // The whole project is passed as params, and the route takes its projectId from it.
  const listed = await companyData.rows('GET /teamwork/projects/:projectId/claims', 'claims', { params: project });
  if (!listed.ok) return listed;
  const claimed: ClaimLine[] = [];
  const certified: ClaimLine[] = [];
  // Rejected claims free their quantities again, while those still undecided count as claimed.
  // Claims without lines are fetched one at a time, so a long history means as many requests in a
  // row.
  for (const claim of listed.data.filter(({ status }) => status !== 'rejected')) {
    // A server may tell the lines of a single claim only.
    const read = claim.lines
      ? succeed({ claim })
      : await companyData.call('GET /teamwork/claims/:claimId', { params: { claimId: claim.claimId } });
    // One unreadable claim fails the whole sum. Skipping it would make the total too low, and the
    // check against the contract would let an excess through.
    if (!read.ok) return read;
    const lines = read.data.claim?.lines ?? [];
    claimed.push(...lines);
    // Certified lines are in both lists, so certified is a part of claimed and the two must not be
    // added together.
    if (claim.status === 'certified') certified.push(...lines);
  }
  // A line with an item id is matched by that alone, so renaming the item does no harm. A line
  // without one falls back to an exact match of the description.
  const isOf = (item: BoqItem) => (line: ClaimLine) =>
    line.boqItemId ? line.boqItemId === item.boqItemId : line.description === item.description;
  // Returns one number per item, in the items' order, which lets callers look it up by place.
  const quantities = (lines: ClaimLine[]) =>
    items.map((item) => sumBy(lines.filter(isOf(item)), (line) => line.quantityThisPeriod));
  return succeed({ claimed: quantities(claimed), certified: quantities(certified) });
}

/** More than the contract has may be a typing mistake, or work that a variation allows. */
function confirmExcess(items: readonly BoqItem[], claimed: readonly number[], measured: readonly number[]) {
  // With 100 in the contract, 80 claimed before and 30 measured now, 110 exceeds 100 and the item
  // is listed. Items not measured this time are passed over even if earlier claims went beyond the
  // contract, and so are items without a contract quantity.
  const excess = items.flatMap(({ description, quantity, unit }, place) => {
    const [now = 0, before = 0] = [measured[place], claimed[place]];
    // The small margin absorbs rounding of decimals: 0.1 + 0.2 comes out slightly above 0.3 and
    // would otherwise raise the question.
    if (now <= 0 || quantity === undefined || now + before <= quantity + 1e-6) return [];
    const [together, most] = [qty(now + before), [qty(quantity), unit].filter(Boolean).join(' ')];
    return lang(
      `${description}: ${together} with what was claimed before, ${most} in the contract.`,
      `${description}: ${together} pamoja na iliyodaiwa awali, ${most} kwenye mkataba.`,
    );
  });
  // Gives a plain true when there is nothing to ask and the answer to the question otherwise, so
  // the caller has to await it.
  if (excess.length === 0) return true;
  const question = lang('This is more than the contract. Save it?', 'Hii inazidi mkataba. Hifadhi?');
  return vxConfirm([question, ...excess].join('\n'));
}

export async function newClaimModal(project: Project): Promise<void> {
  // The items come first because the earlier quantities are summed against them. An undefined read
  // means there is nothing to go on with, and the function ends without a message.
  const read = await forDialog(companyData.rows('GET /teamwork/projects/:projectId/boq', 'items', { params: project }));
  if (!read) return;
  if (!read.ok) return toast(failureText(read), 'error');
  const items = read.data;
  if (items.length === 0) {
    return toast(
      lang(
        'Add items to the Priced Work List first: a claim measures those.',
        'Kwanza ongeza vipengele kwenye Orodha ya Kazi na Bei: dai hupima hivyo.',
      ),
      'warning',
    );
  }
  // Read once, before the form opens. Claims that others record while it is open are not in these
  // sums, so the question about excess rests on the state at opening.
  const soFar = await forDialog(readSoFar(project, items));
  if (!soFar) return;
  if (!soFar.ok) return toast(failureText(soFar), 'error');
  const { claimed, certified } = soFar.data;
  // Not awaited: the function ends as soon as the form is open, and the form carries on with its
  // own submit and messages.
  void openFormDialog({
    title: dotted(lang('New payment claim', 'Dai jipya la malipo'), projectName(project)),
    size: 'large',
    initial: { periodStart: startOfMonth(today()), periodEnd: today(), measured: items.map(() => 0) },
    async submit({ periodStart, periodEnd, measured }) {
      // Items are paired with their quantities before the empty ones are dropped, because
      // filtering first would shift the places. Measured as 0, 5 and 0, three items give a single
      // line of 5 for the second.
      const lines = items
        .map(({ boqItemId }, place) => ({ boqItemId, quantityThisPeriod: measured[place] ?? 0 }))
        .filter((line) => line.quantityThisPeriod > 0);
      if (lines.length === 0)
        return lang('Enter a quantity for at least one item.', 'Weka kiasi kwa angalau kipengele kimoja.');
      // When the user declines, nothing is sent. This comes after the check for an empty claim, so
      // the question is asked only for a claim that has lines.
      if (!(await confirmExcess(items, claimed, measured))) return undefined;
      return companyData.call('POST /teamwork/projects/:projectId/claims', {
        params: project,
        body: { periodStart: given(periodStart), periodEnd: given(periodEnd), lines },
      });
    },
    success: lang('Claim recorded.', 'Dai limerekodiwa.'),
    failure: refusedAs(PROJECT_WORDS.notSaved()),
    // The hint shows what is certified, while the question about excess counts everything claimed.
    // An item with 40 certified and 20 undecided shows 40 here but is checked with 60. Each change
    // writes a copy made by with, since a signal notices a new array but not an altered one. The
    // figures are recomputed from the quantities on every render and are not part of what is sent.
    body: ({ fields, values: { measured } }) => (
      <>
        <DateField field={fields.periodStart} label={lang('Period from', 'Kipindi kuanzia')} />
        <DateField field={fields.periodEnd} label={lang('Period to', 'Kipindi hadi')} />
        <FieldSet legend={lang('Quantities done this period', 'Kiasi kilichofanyika kipindi hiki')}>
          {items.map((item, place) => (
            <NumberField
              label={item.description}
              hint={dotted(
                lang(`${qty(item.quantity)} in the contract`, `${qty(item.quantity)} kwenye mkataba`),
                lang(`${qty(certified[place])} certified`, `${qty(certified[place])} imethibitishwa`),
                typeof item.rate === 'number' ? `@ ${money(item.rate)}` : lang('not priced', 'haina bei'),
              )}
              suffix={item.unit}
              min={0}
              value={measured[place] ?? 0}
              onChange={(quantity: number) => (fields.measured.value = fields.measured.value.with(place, quantity))}
            />
          ))}
        </FieldSet>
        <FieldSet legend={`${PROJECT_WORDS.value()} (TZS)`} columns={1}>
          <Figures
            figures={claimFigures(
              items.map(({ rate }, place) => valueOfWork({ rate, quantity: measured[place] })),
              { ...project, vatRate: standardTaxRate(tenant.value) },
            )}
          />
        </FieldSet>
      </>
    ),
  });
}

/**
 * The lines table is left out when the claim has no lines or an empty list, and the figures are
 * shown regardless. The claim itself serves as the figures, so the amounts are those read and not
 * a new calculation.
 */
function Certificate({ claim }: { claim: Claim }) {
  return (
    <Dialog
      size="large"
      title={`${PROJECT_WORDS.certificate()} ${claim.certificateNo}`}
      description={dotted(decisions.label(claim.status), claim.invoiceReference, claim.reason)}
      footer={<CancelButton>{WORDS.close()}</CancelButton>}
    >
      <Stack>
        {claim.lines?.length ? (
          <Table<ClaimLine>
            cards
            label={lang('Lines', 'Mistari')}
            rows={claim.lines}
            columns={[
              textColumn(WORDS.description(), (line) => line.description),
              figureColumn(lang('Previous', 'Awali'), (line) => line.quantityPrevious, { format: qty }),
              figureColumn(lang('This period', 'Kipindi hiki'), (line) => line.quantityThisPeriod, { format: qty }),
              figureColumn(lang('To date', 'Hadi sasa'), (line) => line.quantityToDate, { format: qty }),
              figureColumn(PROJECT_WORDS.value(), (line) => line.valueThisPeriod, {
                unset: lang('This item is not priced', 'Kipengele hiki hakina bei'),
              }),
            ]}
          />
        ) : null}
        <Figures figures={claim} />
      </Stack>
    </Dialog>
  );
}

/**
 * Asks for the claim by its id alone, so it also works for a list entry that holds little else.
 */
const readClaim = ({ claimId }: Claim) => companyData.call('GET /teamwork/claims/:claimId', { params: { claimId } });

export async function viewClaim(listed: Claim): Promise<void> {
  const read = await forDialog(readClaim(listed));
  if (!read) return;
  const missing = lang('Certificate not found', 'Cheti hakikupatikana');
  // A successful answer without a claim and a 404 end in the same message. Other failures keep
  // their own text.
  const claim = read.ok ? read.data.claim : undefined;
  if (claim) void openDialog(() => <Certificate claim={claim} />);
  else toast(read.ok ? missing : failureText(read, { codes: { 404: missing } }), 'error');
}

export async function certifyClaim(listed: Claim): Promise<void> {
  // Its rates may have been corrected since the list was read.
  const read = await forDialog(readClaim(listed));
  if (!read) return;
  // If the fresh read fails, the listed claim is used, so certifying stays possible with figures
  // that may be older.
  const claim = (read.ok && read.data.claim) || listed;
  // Kept in one variable because it is the initial date, the latest date allowed and the value
  // compared on submit. Asking for today again could give another day if the form stays open past
  // midnight.
  const startDay = today();
  // Awaited, unlike the other forms here, because the answer decides which message follows. No
  // success text is passed for the same reason.
  const certified = await openFormDialog({
    title: dotted(lang('Certify this claim', 'Thibitisha dai hili'), claim.certificateNo),
    description: lang(
      'Certifying turns the measurement into a payment certificate and raises the sales invoice against the project, applying retention and withholding tax.',
      'Kuthibitisha hugeuza kipimo kuwa cheti cha malipo na kutoa ankara ya mradi, kwa kuzingatia zuio la dhamana na kodi ya zuio.',
    ),
    columns: 1,
    submitLabel: lang('Certify', 'Thibitisha'),
    initial: { raiseInvoice: true, invoiceDate: startDay },
    // The date is sent only when an invoice is wanted and its day was changed. Otherwise the
    // condition is false, spreading it adds no key, and the body holds raiseInvoice alone.
    submit: ({ raiseInvoice, invoiceDate }) =>
      companyData.call('POST /teamwork/claims/:claimId/certify', {
        params: claim,
        body: { raiseInvoice, ...(raiseInvoice && invoiceDate !== startDay && { invoiceDate }) },
      }),
    failure: refusedAs(lang('Could not certify', 'Imeshindwa kuthibitisha')),
    body: ({ fields, values }) => (
      <>
        <Figures figures={claim} />
        <CheckboxField
          id="pmClaimInvoice"
          field={fields.raiseInvoice}
          label={lang('Raise the sales invoice now', 'Toa ankara sasa')}
          hint={lang(
            'The project must be linked to a customer. Otherwise the certificate still stands, and you are told to raise the invoice by hand.',
            'Mradi lazima uunganishwe na mteja. La sivyo cheti kitabaki, nawe utaambiwa utoe ankara mwenyewe.',
          )}
        />
        {values.raiseInvoice && (
          <DateField
            field={fields.invoiceDate}
            label={lang('Issue Date', 'Tarehe ya Ankara')}
            required
            max={startDay}
            hint={lang(
              'The day of the engineer’s certificate. The income counts on it.',
              'Siku ya cheti cha mhandisi. Mapato yanahesabiwa siku hiyo.',
            )}
          />
        )}
      </>
    ),
  });
  // Certifying and invoicing can end differently: the claim may be certified although its invoice
  // failed, so that case gets an error message which still says the claim is certified. If the
  // form gives no result, neither message appears.
  if (certified?.invoiceError)
    toast(
      lang('Certified, but the invoice was not raised: ', 'Imethibitishwa, lakini ankara haikutolewa: ') +
        certified.invoiceError,
      'error',
    );
  else if (certified) toast(lang('Certified.', 'Imethibitishwa.'));
}

/**
 * The caller supplies the request, so one form can serve different kinds of records. Nothing is
 * returned to the caller; whatever has to follow a rejection belongs inside the submit function it
 * passes in.
 */
export function openRejection(
  title: string,
  submit: (body: { reason: string }) => Promise<Result>,
  description?: string,
): void {
  void openFormDialog({
    title,
    description,
    size: 'small',
    danger: true,
    submitLabel: WORDS.reject(),
    initial: { reason: '' },
    submit,
    success: lang('Rejected.', 'Imekataliwa.'),
    failure: refusedAs(lang('Could not reject', 'Imeshindwa kukataa')),
    // Focus starts in the reason, the only field of this form.
    body: ({ fields }) => <TextAreaField field={fields.reason} label={WORDS.reason()} rows={3} autoFocus />,
  });
}
