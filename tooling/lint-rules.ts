import path from 'node:path';

interface ImportNode {
  source?: { value?: unknown } | null;
}

interface CallNode {
  callee: { type: string; name?: string };
}

interface RuleContext {
  filename: string;
  cwd: string;
  sourceCode: { getText(node?: object): string };
  report(problem: { node: object; message: string }): void;
}

/** The folder that a file's relative imports may not leave: its page, its layer, or its top folder. */
function homeOf(file: string): string {
  const folders = file.split(path.sep).slice(0, -1);
  if (folders[0] !== 'web') return folders[0] ?? '';
  return folders.slice(0, folders[1] === 'pages' ? 3 : 2).join(path.sep);
}

/** The layer rules read `#layer/` imports, so a relative path must not offer a way around them. */
const relativeImportsStayInside = {
  create(context: RuleContext) {
    const file = path.relative(context.cwd, context.filename);
    const home = homeOf(file);

    function check(node: ImportNode) {
      const source = node.source?.value;
      if (!home || typeof source !== 'string' || !source.startsWith('.')) return;
      if (path.join(path.dirname(file), source).startsWith(home + path.sep)) return;
      context.report({ node, message: `Leave ${home} only through a #layer/ import; pages share through #features/.` });
    }

    return { ImportDeclaration: check, ImportExpression: check, ExportNamedDeclaration: check };
  },
};

/** What `Object(value)` gives is of type `any`, so that no fault behind it is found. */
const objectsAreTyped = {
  create: (context: RuleContext) => ({
    CallExpression(node: CallNode) {
      if (node.callee.type !== 'Identifier' || node.callee.name !== 'Object') return;
      context.report({ node, message: 'Read unknown values with fieldsOf of #contract/fields.ts.' });
    },
  }),
};

interface FormNode {
  properties: { key?: { name?: string }; value?: object; params?: object[] }[];
}

interface ElementNode {
  name: { name?: string };
}

const EDITS = /\blang\(\s*['"`]Edit /;
const SAVES_CHANGES = /\b(changedFields|changesTo|initial|stored)\b|, \w+\) (=>|\{)/;

/** A form that writes everything back as it stood when it opened undoes a colleague's change without a word. */
const editedFormsNameTheirRecord = {
  create(context: RuleContext) {
    const message = 'Give this form its `record` (editedRecord), or save only what `changedFields` names.';
    return {
      // Its `useForm` stands elsewhere in the file.
      JSXOpeningElement(node: ElementNode) {
        if (node.name.name !== 'FormDialog' || !EDITS.test(context.sourceCode.getText(node))) return;
        if (!/\brecord[:,]|\bchangedFields\b/.test(context.sourceCode.getText())) context.report({ node, message });
      },
      ObjectExpression(node: FormNode) {
        const member = (name: string) => node.properties.find(({ key }) => key?.name === name);
        const [title, submit] = [member('title'), member('submit')];
        if (!title || !submit || member('record')) return;
        if (!EDITS.test(context.sourceCode.getText(title))) return;
        if (SAVES_CHANGES.test(context.sourceCode.getText(submit))) return;
        context.report({ node: title, message });
      },
    };
  },
};

export default {
  meta: { name: 'vexla' },
  rules: {
    'objects-are-typed': objectsAreTyped,
    'relative-imports-stay-inside': relativeImportsStayInside,
    'edited-forms-name-their-record': editedFormsNameTheirRecord,
  },
};
