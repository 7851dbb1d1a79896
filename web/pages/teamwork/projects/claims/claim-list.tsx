/*
 * Lists a project's payment claims with their money columns and offers certify, open and reject on
 * each row. One response supplies the rows, the certified total and the test for the VAT column,
 * so these figures describe the same moment. Row actions hand the claim to the claim dialogs, and
 * a rejection first derives from the claim a sentence on what will leave the books. Permissions
 * decide which actions are offered, while a refused list is replaced by a notice.
 */
import { awaitsDecision, type Claim } from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { figureColumn, money } from '../project-columns.tsx';
import { may } from '../project-data.ts';
import { isForbidden, ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { decisions, PROJECT_WORDS } from '../project-terms.ts';
import { certifyClaim, newClaimModal, openRejection, viewClaim } from './claim-dialogs.tsx';

/**
 * A day that is not set becomes a dash, so the arrow keeps two sides: a claim with a start but no
 * end reads as the start date, the arrow, then "—".
 */
const periodOf = ({ periodStart, periodEnd }: Claim) =>
  [periodStart, periodEnd].map((day) => (day ? formatCalendarDate(day) : '—')).join(' → ');

/**
 * Builds the warning from the claim's own invoice fields, then leaves the request to the rejection
 * dialog, which supplies the body.
 */
export function rejectClaim(claim: Claim): void {
  const { status, invoiceReference, retentionInvoiceId } = claim;
  const sum = money(claim.grossThisPeriod);
  const withRetention = retentionInvoiceId
    ? lang(', with the invoice of its retention', ', pamoja na ankara ya zuio lake la dhamana')
    : '';
  // An invoice reference selects the sentence about voiding. Without one, the text says only that
  // the work stops counting, and the retention phrase is not used.
  const effect = invoiceReference
    ? lang(
        `Certified work of ${sum} TZS leaves the books: ${invoiceReference} is voided${withRetention}.`,
        `Kazi iliyothibitishwa ya TZS ${sum} itaondolewa kwenye vitabu: ${invoiceReference} itabatilishwa${withRetention}.`,
      )
    : lang(
        `Certified work of ${sum} TZS no longer counts. It has no invoice.`,
        `Kazi iliyothibitishwa ya TZS ${sum} haitahesabiwa tena. Haina ankara.`,
      );
  // The effect is passed only for a certified claim. For other statuses it is undefined, because
  // work that was never certified has nothing to take off the books.
  openRejection(
    lang('Reject this claim', 'Kataa dai hili'),
    (body) => companyData.call('POST /teamwork/claims/:claimId/reject', { params: claim, body }),
    status === 'certified' ? effect : undefined,
  );
}

/**
 * An action that does not apply is left in the array as false. For a rejected claim the reject
 * entry is false, and without the certify permission only the open entry remains.
 */
function claimActions(claim: Claim) {
  const decides = may('certify');
  return [
    decides && awaitsDecision(claim) && { label: lang('Certify', 'Thibitisha'), run: () => void certifyClaim(claim) },
    { label: WORDS.open(), run: () => viewClaim(claim) },
    decides && claim.status !== 'rejected' && { label: WORDS.reject(), danger: true, run: () => rejectClaim(claim) },
  ];
}

function Claims({ project: { projectId } }: { project: Project }) {
  const listed = companyData.useResource('GET /teamwork/projects/:projectId/claims', { params: { projectId } });
  // The refusal is handled before the list is built, so a role without access reads a reason and
  // not the general loading failure.
  if (isForbidden(listed))
    return (
      <Notice>
        {lang('Your role does not include claim history.', 'Jukumu lako halijumuishi historia ya madai.')}
      </Notice>
    );
  // The VAT column appears for the whole table as soon as one claim has a non-zero amount: amounts
  // of 0, 0 and 18,000 show it on all three rows. Until data arrives the test is falsy and the
  // column is left out. The certified total comes from the response and is not summed from the
  // rows.
  return (
    <RecordList<Claim>
      source={partOf(listed, ({ claims }) => claims)}
      rowKey={(claim) => claim.claimId}
      actions={
        listed.data && <Text strong>{`${PROJECT_WORDS.certified()}: ${money(listed.data.certifiedTotal)} TZS`}</Text>
      }
      empty={lang('No progress claims yet.', 'Bado hakuna madai ya malipo.')}
      failed={lang('Claims could not be loaded.', 'Madai hayakupakiwa.')}
      onRowClick={viewClaim}
      rowActions={claimActions}
      columns={[
        textColumn(PROJECT_WORDS.certificate(), (claim) => claim.certificateNo, { strong: true, detail: periodOf }),
        badgeColumn(WORDS.status(), (claim) => decisions.look(claim.status)),
        figureColumn(lang('Gross', 'Ghafi'), (claim) => claim.grossThisPeriod),
        figureColumn(PROJECT_WORDS.retention(), (claim) => claim.retentionAmount, {
          unset: lang('No retention on this project', 'Mradi huu hauna zuio la dhamana'),
        }),
        listed.data?.claims?.some(({ vatAmount }) => vatAmount) &&
          figureColumn<Claim>('VAT', (claim) => claim.vatAmount),
        figureColumn(lang('WHT', 'Kodi ya zuio'), (claim) => claim.whtAmount, {
          unset: lang('No withholding tax applied', 'Hakuna kodi ya zuio'),
        }),
        figureColumn(lang('Net', 'Halisi'), (claim) => claim.netPayable, { strong: true }),
        textColumn(WORDS.invoice(), (claim) => claim.invoiceReference, { nowrap: true }),
      ]}
    />
  );
}

export function View() {
  // Adding a certificate needs both permissions, to record measurements and to view claims.
  return (
    <ProjectScreen
      title={TITLES.claims()}
      mainAction={
        may('recordMeasurement') && may('viewClaims') && { label: PROJECT_WORDS.certificate(), run: newClaimModal }
      }
      Body={Claims}
    />
  );
}
