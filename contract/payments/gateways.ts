/**
 * Lists the payment gateways, the credentials each one asks for, and how to tell whether one is
 * connected. `GatewayKey` derives from the key list, so a key added there fails to compile until
 * `GATEWAYS` has an entry for it. `gatewayStateOf` finds a provider's state in the settings, and
 * `isGatewayConnected` judges the status in it.
 */
export const GATEWAY_KEYS = ['azampay', 'pesapal', 'selcom', 'clickpesa'] as const;
export type GatewayKey = (typeof GATEWAY_KEYS)[number];

export interface CredentialField {
  id: string;
  /** As the gateway's own dashboard names it, so it is not translated. */
  label: string;
  required: boolean;
  type?: 'password';
}

const plain = (id: string, label: string): CredentialField => ({ id, label, required: true });
/**
 * Being secret and being required are separate: AzamPay's `apiKey` may be left out, yet it still
 * has the password type.
 */
const secret = (id: string, label: string, required = true): CredentialField => ({
  id,
  label,
  required,
  type: 'password',
});

export const GATEWAYS: Record<GatewayKey, { name: string; fields: CredentialField[] }> = {
  azampay: {
    name: 'AzamPay',
    fields: [
      plain('appName', 'App Name'),
      plain('clientId', 'Client ID'),
      secret('clientSecret', 'Client Secret'),
      secret('apiKey', 'API Key', false),
    ],
  },
  pesapal: {
    name: 'PesaPal',
    fields: [plain('consumerKey', 'Consumer Key'), secret('consumerSecret', 'Consumer Secret')],
  },
  selcom: {
    name: 'Selcom',
    fields: [plain('vendorId', 'Vendor ID'), plain('apiKey', 'API Key'), secret('apiSecret', 'API Secret')],
  },
  clickpesa: {
    name: 'ClickPesa',
    fields: [plain('apiKey', 'API Key / Merchant ID'), secret('secretKey', 'Secret Key', false)],
  },
};

export type GatewayMode = 'sandbox' | 'live';

export interface GatewayState {
  provider: string;
  /** `active`, `verified`, `failed`, or another word while it is unverified. */
  status?: string;
  mode?: GatewayMode;
}

export interface GatewaySettings {
  providers?: GatewayState[];
  credentials?: GatewayState[];
}

/**
 * A missing status, `failed` and any unknown word all count as not connected.
 */
export const isGatewayConnected = (status: string | undefined) => status === 'verified' || status === 'active';

/** What the stored credentials say holds over the provider's own entry. */
export function gatewayStateOf(
  { credentials = [], providers = [] }: GatewaySettings,
  provider: string,
): GatewayState | undefined {
  // `find` stops at the first match, so the order of the spread decides: `failed` in credentials
  // wins over `active` in providers.
  return [...credentials, ...providers].find((state) => state.provider === provider);
}
