import { compileCalls, compileExpression, type FunctionTable, QUOTED, runCall, type Scope } from './compile.ts';
import { DashboardLink, textOf } from './values.ts';

const PLACEHOLDER = new RegExp(String.raw`\$\{((?:${QUOTED.source}|[^}'"])*)\}`, 's');

/** One failing text leaves the rest of a dashboard standing. */
function guarded<Value>(kind: string, source: string, nothing: Value, work: () => Value): Value {
  try {
    return work();
  } catch (error) {
    console.warn(`[fm-dash] ${kind} failed:`, source, error instanceof Error ? error.message : error);
    return nothing;
  }
}

export function evaluate(source: string | undefined, scope: Scope): unknown {
  return source?.trim() ? guarded<unknown>('expr', source, '', () => compileExpression(source)(scope)) : '';
}

/** A row's texts and links, in order. Nothing in them is ever read as markup. */
export function fillTemplate(template: string, it: unknown, scope: Scope): (string | DashboardLink)[] {
  const ofRow = { ...scope, names: { ...scope.names, it } };
  // Splitting leaves the plain texts at the even places and the placeholders at the odd ones.
  return guarded('row tpl', template, [], () =>
    template.split(PLACEHOLDER).map((piece, place) => {
      if (place % 2 === 0 && piece.includes('${')) throw new Error('A placeholder is not closed.');
      const value = place % 2 === 0 ? piece : compileExpression(piece)(ofRow);
      return value instanceof DashboardLink ? value : textOf(value);
    }),
  );
}

/** The calls run in order, and a failing one stops those after it. */
export function runAction(source: string, actions: FunctionTable, scope: Scope): void {
  guarded('action', source, undefined, () => {
    for (const call of compileCalls(source)) runCall(call, actions, scope);
  });
}
