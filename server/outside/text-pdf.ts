/**
 * Writes a one-page PDF by hand: five objects, then the table of their byte offsets. `literal`
 * leaves only ASCII, so string lengths equal byte counts, on which the offsets and `/Length`
 * depend.
 */
const WIDTH = 260;
const MARGIN = 20;
const LEADING = 13;

const literal = (line: string) => `(${line.replaceAll(/[^ -~]/g, '?').replaceAll(/[\\()]/g, String.raw`\$&`)})`;

/** A till roll as a PDF: one page as long as its lines, 40 fixed-width characters across. */
export function textPdf(lines: readonly string[]): Buffer<ArrayBuffer> {
  const height = lines.length * LEADING + 2 * MARGIN;
  // The `'` operator moves down one `LEADING` before it shows a line, so the first baseline lies
  // 33 below the top.
  const text = `BT /F1 9 Tf ${LEADING} TL ${MARGIN} ${height - MARGIN} Td ${lines.map((line) => `${literal(line)} '`).join(' ')} ET`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${WIDTH} ${height}] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>`,
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Courier >>',
  ];

  let body = '%PDF-1.4\n';
  let offsets = '0000000000 65535 f \n';
  for (const [index, object] of objects.entries()) {
    // Taken before the object is appended, so it points at the object's first byte.
    offsets += `${String(body.length).padStart(10, '0')} 00000 n \n`;
    body += `${index + 1} 0 obj\n${object}\nendobj\n`;
  }
  const size = objects.length + 1;
  return Buffer.from(
    `${body}xref\n0 ${size}\n${offsets}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`,
  );
}
