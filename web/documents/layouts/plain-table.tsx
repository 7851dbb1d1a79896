import type { ComponentChildren } from 'preact';

interface PlainTableProps {
  headers: readonly string[];
  rows: readonly (readonly string[])[];
  /** Rows after the others, such as a total. */
  children?: ComponentChildren;
}

/** A table of texts for a page that brings its own styles. */
export function PlainTable({ headers, rows, children }: PlainTableProps) {
  return (
    <table>
      <thead>
        <tr>
          {headers.map((header) => (
            <th>{header}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr>
            {row.map((cell) => (
              <td>{cell}</td>
            ))}
          </tr>
        ))}
        {children}
      </tbody>
    </table>
  );
}
