import type { ComponentChildren } from 'preact';
import { Table } from '#ui/table/table.tsx';
import { answerBlocks, type AnswerBlock } from './answer-blocks.ts';

/** Bold, italic and inline code. The capture puts every marked stretch at an odd place of a split. */
const MARKED = /(\*\*.+?\*\*|\*[^*]+\*|`[^`]+`)/;

function inline(text: string): ComponentChildren {
  return text.split(MARKED).map((piece, place) => {
    if (place % 2 === 0) return piece;
    if (piece.startsWith('**')) return <strong>{inline(piece.slice(2, -2))}</strong>;
    return piece.startsWith('*') ? <em>{piece.slice(1, -1)}</em> : <code>{piece.slice(1, -1)}</code>;
  });
}

function drawBlock(block: AnswerBlock) {
  switch (block.kind) {
    case 'code':
      return <pre tabIndex={0}>{block.text}</pre>;
    case 'heading':
      return block.level === 2 ? <h3>{inline(block.text)}</h3> : <h4>{inline(block.text)}</h4>;
    case 'list':
      return (
        <ul>
          {block.items.map(({ text, number }) => (
            <li value={number}>{inline(text)}</li>
          ))}
        </ul>
      );
    case 'table': {
      const columns = block.header.map((header, place) => ({
        header: header.replaceAll('**', ''),
        cell: (row: string[]) => inline(row[place] ?? ''),
      }));
      return <Table columns={columns} rows={block.rows} />;
    }
    case 'text':
      return <p>{inline(block.text)}</p>;
  }
}

/** The answer is only ever text inside our own elements, so markup in it cannot come alive. */
export function formatAiResponse(answer = '') {
  return <>{answerBlocks(answer).map(drawBlock)}</>;
}
