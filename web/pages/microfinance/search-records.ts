/*
 * Finds clients, loans, applications, groups and savings accounts for one search text and turns
 * them into hits that open their record. Clients and loans are searched by the server, the other
 * three through searchList over their shared lists. The server's answers must come first, because
 * phone numbers of the clients found feed the later searches. A section closed to the user gives
 * no hits.
 */
import { clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { searchedPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { Result } from '#core/requests/request.ts';
import { savingsKinds } from '#features/microfinance/office-terms.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayOpen } from './access.ts';
import { applications, groups, lendingData, readClients, savingsAccounts } from './lending-data.ts';
import { LOAN_WORDS } from './loans/loan-words.ts';
import { clientName } from './names.ts';
import { viewApplication, viewClientFullProfile, viewGroup, viewLoan } from './published.ts';

/**
 * Limits the clients and the loans asked of the server, five of each. The other three searches are
 * not given this number.
 */
const MOST_OF_A_KIND = 5;

/** What the server finds itself, since it searches more than a hit shows. */
async function foundIn<Row>(section: string, read: () => Promise<Result<Row[]>>): Promise<Row[]> {
  // read is a function so that this check comes first: for a closed section no request is sent.
  if (!mayOpen(section)) return [];
  const found = await read();
  // The search then says that it is incomplete, and not that nothing was found.
  if (!found.ok && found.status !== 403) throw new Error('A searched list could not be read.');
  // A refusal with status 403 ends here and counts as no hits. Any other failure has thrown above,
  // which rejects the Promise.all in searchRecords and with it the whole search.
  return found.ok ? found.data : [];
}

export async function searchRecords(search: string): Promise<SearchRecord[]> {
  // The text goes through searchedPhone for the server's query alone; searchList gets it as typed.
  const query = { search: searchedPhone(search), limit: MOST_OF_A_KIND };
  const [clients, loans] = await Promise.all([
    foundIn('clients', () => readClients(query)),
    foundIn('loans', () => lendingData.rows('GET /mf/loans', 'loans?', { query })),
  ]);
  // Knows the phone numbers of the clients just found, and gives undefined for anyone else. This
  // is how a phone number also leads to applications and savings accounts: the server finds the
  // client by it, and the number then joins the texts of that client's records.
  const phoneOf = (clientId: string | undefined) => clients.find((one) => one.clientId === clientId)?.phoneNumber;
  // The three searches run side by side, and a closed section gives an empty list in its place so
  // that the results still line up with the names.
  const [asked, formed, saved] = await Promise.all([
    mayOpen('applications')
      ? searchList(search, {
          list: applications,
          badge: () => lang('Application', 'Ombi'),
          texts: (asked) => [asked.applicationNumber, asked.clientName, phoneOf(asked.clientId), asked.productName],
          open: ({ applicationId }) => viewApplication(applicationId),
        })
      : [],
    mayOpen('groups')
      ? searchList(search, {
          list: groups,
          badge: () => lang('Group', 'Kikundi'),
          texts: ({ groupName, groupNumber }) => [groupName, groupNumber],
          open: ({ groupId }) => viewGroup(groupId),
        })
      : [],
    mayOpen('savings')
      ? searchList(search, {
          list: savingsAccounts,
          badge: () => lang('Savings account', 'Akaunti ya akiba'),
          texts: (account) => [
            account.accountNumber,
            clientName(account),
            phoneOf(account.clientId),
            savingsKinds.label(account.accountType),
          ],
          open: async ({ savingsAccountId }) =>
            (await forDialog(import('./savings/account-view.tsx')))?.viewSavingsAccount(savingsAccountId),
        })
      : [],
  ]);
  // Hits keep a fixed order by kind, clients and loans first, and are not ranked against each
  // other.
  return [
    ...clients.map((client) => ({
      title: clientDisplayName(client),
      sub: dotted(client.clientNumber, client.phoneNumber),
      badge: LOAN_WORDS.client(),
      open: () => viewClientFullProfile(client.clientId),
    })),
    ...loans.map((loan) => ({
      title: dotted(loan.loanNumber, loan.clientName),
      sub: dotted(loan.productName, formatMoney(loan.outstandingPrincipal)),
      badge: LOAN_WORDS.loan(),
      open: () => viewLoan(loan.loanId),
    })),
    ...asked,
    ...formed,
    ...saved,
  ];
}
