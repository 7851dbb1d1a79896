/*
 * Lists the offers and takes them through their steps: a draft can be marked as sent, a sent offer
 * can be accepted or declined, and the rest have no actions. Each step goes through
 * setOfferStatus, which posts it and words the outcome. An acceptance needs more: the employees
 * and payroll runs are loaded before the post, acceptedText compares the offer with the pay of an
 * earlier employment, and tellColleague runs once the request has succeeded.
 */
import { today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { Offer, OfferStep } from '#contract/recruiting/offer.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { employees, findEmployee, isActive } from '#features/hr/people.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { personColumn } from '#ui/table/person-column.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { payrollRuns, processedText } from '../../payroll/payroll-data.ts';
import { tellColleague } from '../candidates/tell-colleague.ts';
import { findCandidate, offers, recruitingRecords, type ListedOffer } from '../recruiting-records.ts';
import { failed, setActiveText } from '../recruiting-terms.ts';
import { openCreateOffer } from './offer-dialog.tsx';

const OFFER_STATUSES = vocabulary<Offer['status']>({
  draft: ['Draft', 'Rasimu', 'neutral'],
  sent: ['Sent', 'Imetumwa', 'info'],
  accepted: ['Accepted', 'Imekubaliwa', 'success'],
  declined: ['Declined', 'Imekataliwa', 'warning'],
  expired: ['Expired', 'Imeisha muda', 'warning'],
});

/**
 * The general word stands in while the candidate's name is not known.
 */
const nameOf = (offer: ListedOffer) => offer.candidateName ?? lang('Candidate', 'Mwombaji');

/**
 * Built at each render, so the headings follow the current language.
 */
const columns = (): Column<ListedOffer>[] => [
  personColumn(lang('Candidate', 'Mwombaji'), nameOf),
  textColumn(lang('Job', 'Kazi'), (offer) => offer.requisitionTitle, { detail: (offer) => offer.note }),
  {
    ...numberColumn(lang('Base Salary', 'Mshahara wa Msingi'), (offer: ListedOffer) => offer.baseSalary),
    // Replaces the drawn cell alone; the rest of the number column still works on the bare amount.
    cell: (offer) => `${offer.currency || 'TZS'} ${formatNumber(offer.baseSalary, 2)}`,
  },
  dateColumn(lang('Start', 'Kuanza'), (offer) => offer.startDate),
  dateColumn(lang('Expiry', 'Kuisha'), (offer) => offer.expiryDate),
  badgeColumn(WORDS.status(), (offer) => OFFER_STATUSES.look(offer.status)),
];

function outcomeText(status: OfferStep): string {
  // Nothing is sent from here: the offer reaches the candidate in the company's own way.
  if (status === 'sent') return lang('Offer marked as sent', 'Ofa imewekwa kuwa imetumwa');
  // English uses the stored status itself, Swahili the lower-cased label: `declined` gives "Offer
  // declined" and "Ofa imekataliwa".
  return lang(`Offer ${status}`, `Ofa ${OFFER_STATUSES.label(status).toLowerCase()}`);
}

/** An acceptance enters the pay only where there was none. `former` is whom an earlier hire of the candidate has made. */
function acceptedText(offer: ListedOffer, createdEmployee: unknown, former: Employee | undefined): string {
  const { baseSalary = 0, currency = BASE_CURRENCY, startDate } = offer;
  const payBefore = former?.baseSalary;
  // Kept means that no employee was created and the earlier one already has this pay. With 900,000
  // before and 900,000 offered in the base currency, the message leaves out both the reminder to
  // enter pay and the payroll sentence.
  const isKept = !createdEmployee && currency === BASE_CURRENCY && payBefore === baseSalary;
  // Pay also counts as entered for a new employee, or for an earlier one whose pay was exactly 0,
  // if the offer is in the base currency. With 500,000 before and 600,000 offered it does not, so
  // the user is asked to enter it. An earlier employee who is not found has undefined pay, which
  // is not 0, and leads to the same request.
  const isEntered = isKept || (currency === BASE_CURRENCY && (createdEmployee || payBefore === 0));
  const outcome = createdEmployee
    ? lang('Offer accepted → hired → employee created', 'Ofa imekubaliwa → ameajiriwa → mfanyakazi ameundwa')
    : lang('Offer accepted → candidate hired', 'Ofa imekubaliwa → mwombaji ameajiriwa');
  // Parts whose condition fails are falsy and are filtered out, so the rest join without stray
  // full stops.
  return [
    outcome,
    !isEntered && lang('Enter the new pay on the employee', 'Weka mshahara mpya kwenye taarifa za mfanyakazi'),
    !createdEmployee && former && !isActive(former) && setActiveText(),
    !isKept && processedText(startDate || today(), today()),
  ]
    .filter(Boolean)
    .join('. ');
}

async function setOfferStatus(offer: ListedOffer, status: OfferStep) {
  // Read before the post, since an acceptance can hire the candidate and change which employee
  // they point to.
  const formerId = findCandidate(offer.candidateId)?.employeeId;
  let former: Employee | undefined;
  const isSet = await runRequest({
    async request() {
      // The earlier employee must be looked up before the offer is posted; afterwards the record
      // could already show the new pay, and the comparison in acceptedText would lose its meaning.
      if (status === 'accepted') {
        await Promise.all([employees.load(), payrollRuns.load()]);
        former = findEmployee(formerId);
      }
      // The whole offer serves as params because it carries the offerId that the path needs.
      return hrData.call('POST /hr-payroll/offers/:offerId/status', { params: offer, body: { status } });
    },
    success: ({ createdEmployee }) =>
      status === 'accepted' ? acceptedText(offer, createdEmployee, former) : outcomeText(status),
    failure: failed(),
  });
  if (isSet && status === 'accepted') await tellColleague(offer.candidateId, formerId);
}

function rowActions(offer: ListedOffer): Action[] {
  if (offer.status === 'draft')
    return [{ label: lang('Mark as sent', 'Weka kuwa imetumwa'), run: () => setOfferStatus(offer, 'sent') }];
  if (offer.status !== 'sent') return [];
  return [
    { label: lang('Accept', 'Kubali'), run: () => setOfferStatus(offer, 'accepted') },
    { label: lang('Decline', 'Kataa'), danger: true, run: () => setOfferStatus(offer, 'declined') },
  ];
}

export function View() {
  useFresh(recruitingRecords);
  return (
    <Screen
      id="rec-view-offers"
      title={lang('Offers', 'Ofa za kazi')}
      mainAction={{ label: lang('Create Offer', 'Unda Ofa'), run: () => openCreateOffer() }}
    >
      <RecordList
        source={offers}
        rowKey={(offer) => offer.offerId}
        columns={columns()}
        rowActions={rowActions}
        empty={lang('No offers yet.', 'Bado hakuna ofa.')}
      />
    </Screen>
  );
}
