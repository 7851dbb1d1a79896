import { accountName, canAdvertise, platformLabel } from '#contract/ads-manager/account.ts';
import type { Option } from '#ui/form/options/options.ts';
import { accounts } from '../ads-data.ts';

/** The accounts that can run ads, on one platform or on all. */
export function accountOptions(platform?: string): Option[] {
  return (accounts().data ?? [])
    .filter((account) => canAdvertise(account) && (!platform || account.platform === platform))
    .map((account) => ({
      value: account.adAccountId,
      label: accountName(account),
      sub: platformLabel(account.platform),
    }));
}
