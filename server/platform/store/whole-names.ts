import { firstLineOf, readIn } from '#contract/both-languages.ts';

interface NamedLine {
  itemName?: string;
  description?: string;
}

/** A stored document whose items bear their whole names. A mark that is left when both texts are read was cut off. */
export function withWholeNames(data: string): string {
  if (!data.includes('"itemName":"\uE010')) return data;
  const document: { lines?: NamedLine[] } = JSON.parse(data);
  const isCut = ({ itemName = '' }: NamedLine) => /[\uE010-\uE012]/u.test(readIn('en', itemName));
  const lines = document.lines?.map((line) =>
    isCut(line) ? { ...line, itemName: firstLineOf(line.description ?? '') } : line,
  );
  return JSON.stringify({ ...document, lines });
}
