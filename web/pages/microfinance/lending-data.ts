/*
 * Holds the lending module's shared reads and the wording for its failed requests. The lists are
 * created once, at module level, so the screens that import one share the same resource. Clients
 * take a longer way than the other lists: their rows pass through `withUsualKeys` before anyone
 * sees them, whether read as a list or one by one.
 */
import type { PickerQuery } from '#contract/microfinance/clients/borrower-requests.ts';
import { withUsualKeys } from '#contract/microfinance/clients/client.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { type FailureWording, mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';

/** Any write outdates the whole module: a repayment changes loans, arrears, cases, clients and the dashboard. */
export const lendingData = companyData;

export async function readClients(query: PickerQuery = {}) {
  const listed = await lendingData.rows('GET /mf/clients', 'clients?', { query });
  // `map` also hands the index and the whole array to `withUsualKeys`, so a second parameter added
  // there would receive the row's index.
  return mapResult(listed, (rows) => rows.map(withUsualKeys));
}

export async function readClient(clientId: string) {
  return mapResult(
    await lendingData.call('GET /mf/clients/:clientId', { bare: true, params: { clientId } }),
    withUsualKeys,
  );
}

/**
 * Built from `readClients` instead of `lendingData.list`, so that these rows get the same keys as
 * a single client does. That is why the path to follow is spelled out here and not for the lists
 * below.
 */
export const clients = follow(createResource(readClients), '/mf/clients');
export const groups = lendingData.list('GET /mf/groups', 'groups?');
export const products = lendingData.list('GET /mf/products', 'products?');
export const applications = lendingData.list('GET /mf/applications', 'applications?');
export const loans = lendingData.list('GET /mf/loans', 'loans?');
export const payments = lendingData.list('GET /mf/payments', 'payments?');
export const savingsAccounts = lendingData.list('GET /mf/savings/accounts', 'accounts?');
export const staff = lendingData.list('GET /mf/settings/staff', 'staff?');

/** The server's own reason, as the `failure` of a form or of `runRequest`. */
export function serverReason(opening = ''): FailureWording {
  return {
    opening,
    order: ['detail', 'message', 'error'],
    codes: {
      client_not_found: lang(
        'This client no longer exists. Choose another.',
        'Mteja huyu hayupo tena. Chagua mwingine.',
      ),
      loan_not_found: lang('This loan no longer exists.', 'Mkopo huu haupo tena.'),
      application_not_found: lang('This application no longer exists.', 'Ombi hili halipo tena.'),
      product_not_found: lang('This product no longer exists.', 'Bidhaa hii haipo tena.'),
    },
  };
}

/** The same, after "Error: ". */
export const errorAndReason = () => serverReason(lang('Error: ', 'Hitilafu: '));
