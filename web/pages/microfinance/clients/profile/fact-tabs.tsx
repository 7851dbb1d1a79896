/*
 * Shows what is known about a client in five read-mostly tabs: a summary, personal details,
 * finances, loans and credit standing. Each tab receives the loaded profile and turns its fields
 * into label and value rows or headline cards. Small helpers decide how a missing value is
 * treated, either as a row without a value or as no row at all. The personal and finance tabs also
 * pass the whole profile on to the editable lists, and the loans tab makes its own request for the
 * client's loans.
 */
import type { FullProfile } from '#contract/microfinance/clients/client-profile.ts';
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { identityKinds } from '#features/identity/identity-fields.tsx';
import {
  employmentStatuses,
  genders,
  maritalStatuses,
  relationships,
  riskGrades,
} from '#features/microfinance/client-terms.ts';
import { asWords, statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { StoredAvatar } from '../../files/stored-file.tsx';
import { groups, lendingData } from '../../lending-data.ts';
import { branchName, staffName } from '../../names.ts';
import { Assets, Dependents, Liabilities, NextOfKinList } from './entry-lists.tsx';

/**
 * Makes the row whatever the value is, so a gap in the client's record stays visible. ifAny gives
 * false in place of the row instead, and treats 0 and an empty string as missing.
 */
const fact = (label: string, value: Fact['value']): Fact => ({ label, value });

/** For what only some clients have. */
const ifAny = (label: string, value: string | number | null | undefined) => Boolean(value) && fact(label, value);

/**
 * The loose comparison catches both null and undefined and leaves 0 alone. An income of 0 is
 * therefore shown as an amount, while an unrecorded income stays without a value.
 */
const money = (amount: number | null | undefined) => (amount == null ? undefined : formatMoney(amount));

/** A NIDA number is grouped as on the card. */
const identity = ({ nationalIdType, nationalId }: Client) =>
  fact(
    identityKinds.label(nationalIdType || 'nida'),
    nationalId?.replace(/^(\d{8})(\d{5})(\d{5})(\d\d)$/, '$1-$2-$3-$4'),
  );

/**
 * Puts what affects lending first: the blacklist notice with its reason, or the notice that KYC is
 * still pending. As status holds one value, at most one of the two appears.
 */
export function OverviewTab({ client }: FullProfile) {
  const risk = riskGrades.look(client.riskRating);
  // The client carries only the group's id, so the name is looked up in the shared groups list.
  // Until that list has data, or when no group matches, the result is undefined and the Group row
  // has no value.
  const group = client.groupId ? groups.data?.find(({ groupId }) => groupId === client.groupId) : undefined;
  // Ordered from the smallest area to the largest, then the postcode. Empty parts are filtered out
  // before joining, so a client with only a ward and a region gets those two with a single comma
  // between them.
  const home = [client.kitongoji, client.village, client.ward, client.district, client.region, client.postcode];
  // The text beside the picture has work on one line and home on the next. The final trim removes
  // the line break left over when one of the two is empty. A business name is preferred to an
  // employer's name.
  return (
    <>
      {client.status === 'blacklisted' && (
        <Notice tone="warning" title={lang('On the blacklist', 'Yupo kwenye orodha nyeusi')}>
          {client.blacklistReason}
        </Notice>
      )}
      {client.status === 'pending_kyc' && (
        <Notice>
          {lang(
            'This client cannot borrow until their KYC is approved.',
            'Mteja huyu hawezi kukopa hadi KYC yake iidhinishwe.',
          )}
        </Notice>
      )}
      <Row gap="medium" wrap={false}>
        <StoredAvatar url={client.photoUrl} name={clientDisplayName(client)} />
        <Text block>
          {[dotted(client.occupation, client.businessName || client.employerName), home.filter(Boolean).join(', ')]
            .join('\n')
            .trim()}
        </Text>
      </Row>
      <KpiStrip compact>
        <KpiCard label={lang('Active loans', 'Mikopo hai')} value={client.activeLoansCount} />
        <KpiCard label={lang('Repaid loans', 'Mikopo iliyolipwa')} value={client.completedLoansCount} />
        <KpiCard label={lang('Loans in arrears', 'Mikopo iliyochelewa')} value={client.arrearsCount} />
        <KpiCard label={lang('Risk', 'Hatari')} value={risk.label} />
      </KpiStrip>
      <Facts
        facts={[
          fact(WORDS.phone(), formatPhone(client.phoneNumber)),
          fact(WORDS.email(), client.email),
          identity(client),
          fact(WORDS.branch(), branchName(client.branchId)),
          fact(lang('Loan officer', 'Afisa mikopo'), staffName(client.loanOfficerUserId)),
          fact(lang('Group', 'Kikundi'), group?.groupName),
          fact(lang('Registered', 'Alisajiliwa'), formatCalendarDate(client.createdAt)),
        ]}
      />
    </>
  );
}

/**
 * Keeps the profile whole because both lists at the bottom take all of it as props.
 */
export function PersonalTab(profile: FullProfile) {
  const { client } = profile;
  // This contact comes from fields on the client itself, not from the nextOfKin list drawn below,
  // so the two can differ. The relationship is looked up only when there is a code to look up.
  const kin = dotted(
    client.nextOfKinName,
    client.nextOfKinRelationship && relationships.label(client.nextOfKinRelationship),
    formatPhone(client.nextOfKinPhone),
    client.nextOfKinAddress,
    client.nextOfKinId,
  );
  // Rows that apply to everyone use fact and remain when empty; a spouse's name, an ID expiry date
  // or a second phone use ifAny. A missing gender or marital status is passed to its vocabulary as
  // an empty string.
  return (
    <>
      <Facts
        facts={[
          fact(lang('Full name', 'Jina kamili'), clientDisplayName(client)),
          fact(lang('Gender', 'Jinsia'), genders.label(client.gender ?? '')),
          fact(lang('Date of birth', 'Tarehe ya kuzaliwa'), formatCalendarDate(client.dateOfBirth)),
          fact(lang('Marital status', 'Hali ya ndoa'), maritalStatuses.label(client.maritalStatus ?? '')),
          ifAny(lang("Spouse's name", 'Jina la mwenza'), client.spouseName),
          identity(client),
          ifAny(lang('ID expires', 'Kitambulisho kinaisha'), formatCalendarDate(client.nationalIdExpiry)),
          ifAny(lang('Other phone', 'Simu nyingine'), formatPhone(client.alternatePhone)),
          ifAny(lang('Mobile money number', 'Namba ya pesa kwa simu'), formatPhone(client.mobileMoneyNumber)),
          { label: lang('First to contact', 'Wa kwanza kuwasiliana naye'), value: kin, wide: true },
        ]}
      />
      <Grid align="start">
        <NextOfKinList {...profile} />
        <Dependents {...profile} />
      </Grid>
    </>
  );
}

/**
 * Sets income beside assets and liabilities, then work details and savings, and ends with the
 * lists where assets and liabilities are edited.
 */
export function FinancesTab(profile: FullProfile) {
  // The totals default to 0 so that the net worth subtraction has numbers on both sides; an
  // undefined total would make it NaN. With assets of 200000 and liabilities of 300000, the card
  // shows the formatted value of -100000.
  const { client, totalAssetValue = 0, totalLiabilityValue = 0, savingsAccounts = [] } = profile;
  // The totals are read from the profile and not summed from the lists below. Each savings account
  // adds a row of its own, labelled with its account number, so a client without accounts adds
  // none. A farm size of 0 is dropped like a missing one.
  return (
    <>
      <KpiStrip compact>
        <KpiCard label={lang('Monthly income', 'Kipato cha mwezi')} value={money(client.monthlyIncome)} />
        <KpiCard label={lang('Assets', 'Mali')} value={money(totalAssetValue)} />
        <KpiCard label={lang('Liabilities', 'Madeni')} value={money(totalLiabilityValue)} />
        <KpiCard label={lang('Net worth', 'Thamani halisi')} value={money(totalAssetValue - totalLiabilityValue)} />
      </KpiStrip>
      <Facts
        facts={[
          fact(lang('Employment status', 'Hali ya ajira'), employmentStatuses.label(client.employmentStatus ?? '')),
          fact(lang('Occupation', 'Kazi'), client.occupation),
          ifAny(lang('Employer', 'Mwajiri'), dotted(client.employerName, formatPhone(client.employerPhone))),
          ifAny(lang('Employee number', 'Namba ya mfanyakazi'), client.employeeNumber),
          ifAny(lang('Check number', 'Cheki namba (mtumishi wa umma)'), client.checkNumber),
          ifAny(lang('Business', 'Biashara'), dotted(client.businessName, client.businessType)),
          ifAny(lang('Licence number', 'Namba ya leseni'), client.businessLicenseNumber),
          ifAny(lang('Licence expires', 'Leseni inaisha'), formatCalendarDate(client.businessLicenseExpiry)),
          ifAny(lang('Crops or livestock', 'Mazao au mifugo'), client.farmProduce),
          ifAny(lang('Farm size (acres)', 'Ukubwa wa shamba (ekari)'), client.farmSizeAcres),
          ...savingsAccounts.map(({ accountNumber, balance }) =>
            fact(dotted(lang('Savings', 'Akiba'), accountNumber), money(balance)),
          ),
        ]}
      />
      <Grid align="start">
        <Assets {...profile} />
        <Liabilities {...profile} />
      </Grid>
    </>
  );
}

/**
 * Only the client's id is needed, since the loans are not part of the profile and are requested
 * with that id as a filter. The loan detail module is imported when a row is clicked, which keeps
 * it out of this tab's initial load; the optional call does nothing if no module comes back.
 */
export function LoansTab({ client: { clientId } }: FullProfile) {
  return (
    <RecordList<Loan>
      source={lendingData.useList('GET /mf/loans', 'loans?', { query: { clientId } })}
      rowKey={(loan) => loan.loanId}
      search={false}
      onRowClick={async ({ loanId }) => (await forDialog(import('../../loans/loan-detail.tsx')))?.viewLoan(loanId)}
      empty={lang('This client has had no loans.', 'Mteja huyu hajawahi kukopa.')}
      columns={[
        textColumn(lang('Loan', 'Mkopo'), (loan) => loan.loanNumber, {
          strong: true,
          detail: (loan) => loan.productName,
        }),
        dateColumn(lang('Disbursed', 'Ulitolewa'), (loan) => loan.disbursedAt),
        amountColumn(WORDS.amount(), (loan) => loan.principalAmount),
        amountColumn(WORDS.balance(), (loan) => loan.outstandingPrincipal),
        badgeColumn(WORDS.status(), (loan) => statusLook(loan.status)),
      ]}
    />
  );
}

/**
 * Separates the lender's own record of the client from what the credit bureau reports.
 */
export function CreditTab({ client, latestCreditReport: report }: FullProfile) {
  // The tone is taken along with the label because the risk row is written out by hand below: fact
  // accepts only a label and a value, and would lose the colouring.
  const { label, tone } = riskGrades.look(client.riskRating);
  // The consent date is shown only beside a yes; without consent the row reads no, even if a date
  // is on record.
  const consent = client.crbConsentGiven ? dotted(WORDS.yes(), formatCalendarDate(client.crbConsentAt)) : WORDS.no();
  // A debt-to-income ratio of 0 shows as "0%", because the test is for undefined and not for a
  // falsy value. A bureau status that yields no words reads "Not checked", and a client without a
  // report is handled by the optional chaining on report.
  return (
    <Grid align="start">
      <Card title={lang('Record with us', 'Historia yake kwetu')}>
        <Facts
          layout="rows"
          facts={[
            { label: lang('Risk', 'Hatari'), value: label, tone },
            fact(lang('Loans taken', 'Mikopo aliyochukua'), client.totalLoansCount),
            fact(lang('Repaid loans', 'Mikopo iliyolipwa'), client.completedLoansCount),
            fact(lang('Loans in arrears', 'Mikopo iliyochelewa'), client.arrearsCount),
            fact(
              lang('Debt-to-income ratio', 'DTI'),
              client.dtiRatio === undefined ? undefined : `${client.dtiRatio}%`,
            ),
            fact(lang('Cash-flow score', 'Alama ya pesa'), client.cashFlowScore),
          ]}
        />
      </Card>
      <Card title={lang('Credit bureau', 'Taasisi ya taarifa za mikopo')}>
        <Facts
          layout="rows"
          facts={[
            fact(lang('Standing', 'Hali'), asWords(client.crbStatus) || lang('Not checked', 'Haijakaguliwa')),
            fact(lang('Consent to a check', 'Ridhaa ya kukaguliwa'), consent),
            fact(
              lang('Latest credit report', 'Ripoti ya mwisho ya mkopo'),
              dotted(report?.creditScore, formatCalendarDate(report?.createdAt)),
            ),
          ]}
        />
      </Card>
    </Grid>
  );
}
