type Settings = Readonly<Record<string, unknown>>;

export interface InvoiceNumbering {
  prefix: string;
  /** The counter that the next invoice takes; null leaves the numbering to the server. */
  nextNumber: number | null;
  autoIncrement: boolean;
}

/** The settings page saves each value under its key and under an older twin. */
export function invoiceNumbering(settings: Settings): InvoiceNumbering {
  const prefix = settings.invoiceNumberPrefix ?? settings['inv-prefix'];
  const counter = Math.trunc(Number(settings.invoiceNextNumber ?? settings['inv-next-number']));
  const autoIncrement = settings.invoiceAutoIncrement ?? settings['inv-auto-increment'];
  return {
    prefix: (typeof prefix === 'string' && prefix.trim()) || 'INV-',
    nextNumber: counter >= 1 ? counter : null,
    autoIncrement: autoIncrement !== false && autoIncrement !== 'false',
  };
}

/** FAC, 2026-03-05 and 41 give FAC-2026-00041. */
export function documentReference(prefix: string, issueDate: string, counter: number): string {
  const lead = prefix.endsWith('-') ? prefix : `${prefix}-`;
  return `${lead}${issueDate.slice(0, 4)}-${String(counter).padStart(5, '0')}`;
}
