/** The texts that buyers and guarantors can be sent. Each has two settings: `<key>Enabled` and `<key>Text`. */
export const BUYER_MESSAGES = {
  smsWelcome: {
    event: 'sales.contract_created',
    title: ['New contract', 'Mkataba mpya'],
    text: 'Karibu {company}, {name}. Mkataba {contract} wa {vehicle} umeanza. Rejesho la kwanza ni {amount} tarehe {date}.',
  },
  smsReceipt: {
    event: 'sales.payment_received',
    title: ['Payment received', 'Malipo yamepokelewa'],
    text: '{name}, tumepokea {amount} kwa mkataba {contract}. Salio ni {balance}. Asante. {company}',
  },
  smsDueSoon: {
    event: 'sales.due_soon',
    title: ['Instalment due soon', 'Rejesho linakaribia'],
    text: '{name}, rejesho la {amount} la mkataba {contract} linatakiwa tarehe {date}. {company}',
  },
  smsOverdue: {
    event: 'sales.overdue',
    title: ['Instalment overdue', 'Rejesho limechelewa'],
    text: '{name}, {amount} za mkataba {contract} zimechelewa kwa siku {days}. Tafadhali lipa leo. {company}',
  },
  smsGuarantor: {
    event: 'sales.guarantor_alert',
    title: ['Guarantor told of a default', 'Taarifa kwa mdhamini'],
    text: 'Mdhamini wa {name}: mkataba {contract} umechelewa kwa siku {days}, deni {amount}. Wasiliana na {company}.',
  },
  smsRepossession: {
    event: 'sales.repossession_notice',
    title: ['Repossession notice', 'Notisi ya kurejesha chombo'],
    text: '{name}, {vehicle} itarejeshwa tarehe {date} usipolipa {amount} za mkataba {contract}. {company}',
  },
  smsCompleted: {
    event: 'sales.completed',
    title: ['Contract paid off', 'Mkataba umekamilika'],
    text: 'Hongera {name}! Umemaliza malipo ya {vehicle}. Karibu {company} kuchukua kadi ya chombo.',
  },
} as const;

/**
 * Derived from the object's keys, so a new entry there extends this union by itself. Renaming a
 * key also renames its two settings: `smsWelcome` goes with `smsWelcomeEnabled` and
 * `smsWelcomeText`.
 */
export type BuyerMessage = keyof typeof BUYER_MESSAGES;

/** A placeholder without a value stays as it was typed. */
export function fillPlaceholders(text: string, values: Readonly<Record<string, string>>): string {
  // A Map finds just the given keys. Reading the object directly would also find inherited
  // members, so `{constructor}` would be replaced by a function's text.
  const known = new Map(Object.entries(values));
  // With only `name` given as Asha, `{name}, {amount}` becomes `Asha, {amount}`. An empty string
  // counts as a value and does replace its placeholder. The replacement is a function, so a `$&`
  // within a value stays literal, and inserted text isn't searched again for placeholders.
  return text.replaceAll(/\{(\w+)\}/g, (typed, name: string) => known.get(name) ?? typed);
}
