import { vxTaxIdLine, vxTaxIdValue } from '#contract/documents/tax-id.ts';

const TIN_LINE = /^TIN\b/iu;
const ADDRESS = 'Address: ';

export interface ClientNotes {
  tin: string;
  address: string;
  /** The lines that the client form has no field for. */
  others: string[];
}

/** A client's TIN and address are lines of its notes. */
export function readClientNotes(notes = ''): ClientNotes {
  const lines = notes ? notes.split('\n') : [];
  const tinAt = lines.findIndex((line) => TIN_LINE.test(line));
  const addressAt = lines.findIndex((line) => line.startsWith(ADDRESS));
  return {
    tin: vxTaxIdValue('TIN', lines[tinAt]),
    address: lines[addressAt]?.slice(ADDRESS.length) ?? '',
    others: lines.filter((_line, index) => index !== tinAt && index !== addressAt),
  };
}

export function writeClientNotes({ tin, address, others }: ClientNotes): string {
  const written = [vxTaxIdLine('TIN', tin), address.trim() && ADDRESS + address.trim()];
  return [...written.filter(Boolean), ...others].join('\n');
}
