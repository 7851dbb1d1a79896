const PROVIDER_LABELS = {
  facebook: 'Facebook',
  instagram: 'Instagram',
  messenger: 'Messenger',
  threads: 'Threads',
  tiktok: 'TikTok',
  linkedin: 'LinkedIn',
  x: 'X',
  whatsapp: 'WhatsApp',
};

const labels = new Map<string, string>(Object.entries(PROVIDER_LABELS));

export const PROVIDERS = [...labels.keys()];

export const providerLabel = (provider: string) => labels.get(provider) ?? provider;

/** These carry conversations only. */
export const takesPosts = (provider: string) => provider !== 'whatsapp' && provider !== 'messenger';

/** One account on one network. */
export interface SocialConnection {
  connectionId: string;
  provider: string;
  /** Only `connected` is usable. `reauth_required` when the grant has lapsed; `disabled` when switched off. */
  status: string;
  displayName?: string | undefined;
  accountHandle?: string | undefined;
  /** For WhatsApp, the phone number id. */
  externalAccountId?: string | undefined;
  /** Empty for the agency's own channels. */
  clientId?: string | null | undefined;
  updatedAt?: string;
  /** False where X reports that the account lacks Premium. */
  xPremium?: boolean | undefined;
  /** Where a sandbox account can be written to as the public. */
  sandboxUrl?: string;
}

export const isConnected = ({ status }: SocialConnection) => status === 'connected';

export function connectionName({ displayName, accountHandle, provider }: SocialConnection): string {
  return displayName || accountHandle || providerLabel(provider);
}

export interface ChannelGroup {
  name: string;
  connectionIds: string[];
}
