import { accountName, type AdAccount, canAdvertise, platformLabel } from '#contract/ads-manager/account.ts';
import { dotted } from '#core/dotted.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { accounts, activeClientId, clients } from '../ads-data.ts';

/** Whose account it is. Only while all clients are shown, since one that is chosen stands above the page. */
export function clientNameOf(account: AdAccount | undefined): string | undefined {
  if (activeClientId.value || !account?.clientId) return undefined;
  return dataOf(clients)?.find(({ clientId }) => clientId === account.clientId)?.name;
}

/** The accounts that can run ads, on one platform or on all. */
export function accountOptions(platform?: string): Option[] {
  return (accounts().data ?? [])
    .filter((account) => canAdvertise(account) && (!platform || account.platform === platform))
    .map((account) => ({
      value: account.adAccountId,
      label: dotted(accountName(account), clientNameOf(account)),
      sub: platformLabel(account.platform),
    }));
}

/** An ad, its people and its money are one client's: the accounts that may stand beside this one. */
export function besideAccount(known: readonly AdAccount[], id: string | undefined): AdAccount[] {
  const ownerOf = ({ clientId }: AdAccount) => clientId || '';
  const account = known.find(({ adAccountId }) => adAccountId === id);
  return account ? known.filter((other) => ownerOf(other) === ownerOf(account)) : [];
}

/** A client's picture or video stands in no other client's ad. */
export const isFor = (client: string | undefined, { clientId }: { clientId?: string | undefined }): boolean =>
  !clientId || clientId === client;

/** Ticking an account unticks those of other clients. */
export function ofLatestClient(known: readonly AdAccount[], ticked: readonly string[]): string[] {
  const allowed = besideAccount(known, ticked.at(-1));
  return ticked.filter((id) => allowed.some(({ adAccountId }) => adAccountId === id));
}
