export interface SmsTier {
  minQuantity: number;
  maxQuantity: number;
  pricePerSms: number;
}

export interface SmsScheme {
  isDefault?: boolean;
  currency?: string;
  /** In the order in which they are tried. */
  tiers?: SmsTier[];
}

export interface SmsQuote {
  pricePerSms: number;
  total: number;
}

export function schemeInForce(schemes: readonly SmsScheme[]): SmsScheme | undefined {
  return schemes.find((scheme) => scheme.isDefault) ?? schemes[0];
}

/** The whole order is priced at the first tier that covers it: 1,200 messages in a tier at 25 cost 30,000. */
export function quoteSms(tiers: readonly SmsTier[], quantity: number): SmsQuote | undefined {
  const tier = tiers.find(({ minQuantity, maxQuantity }) => minQuantity <= quantity && quantity <= maxQuantity);
  return tier && { pricePerSms: tier.pricePerSms, total: Math.round(quantity * tier.pricePerSms * 100) / 100 };
}
