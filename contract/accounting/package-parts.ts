import { sumBy } from '../money.ts';

interface Priced {
  quantity?: number | undefined;
  unitPrice?: number | undefined;
  lineSubtotal?: number | undefined;
  lineTotal?: number | undefined;
}

interface Packages<Part> extends Priced {
  packageComponents?: Part[] | undefined;
}

/**
 * What the packages of a line hold in all. A line keeps the parts of one package at prices of their own, and what it
 * charged is shared among them by those.
 */
export function packageParts<Part extends Priced & { listPrice?: number | undefined }>(line: Packages<Part>) {
  const { quantity: packages = 1, packageComponents: parts = [] } = line;
  const listed = (part: Part) =>
    part.lineSubtotal ?? part.lineTotal ?? (part.quantity ?? 0) * (part.unitPrice || part.listPrice || 0);
  const whole = sumBy(parts, listed);
  const net = line.lineSubtotal ?? packages * (line.unitPrice ?? whole);
  return parts.map((part) => {
    const share = whole ? listed(part) / whole : 1 / parts.length;
    return {
      part,
      quantity: packages * (part.quantity ?? 0),
      net: net * share,
      total: (line.lineTotal ?? net) * share,
    };
  });
}
