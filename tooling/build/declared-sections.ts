import path from 'node:path';
import { type ESTree, normalizePath, parseSync, type Plugin, Visitor } from 'vite';
import { type Page, PAGES_ROOT } from './pages.ts';

/** What the build can tell of a section from the source of its declaration. */
export interface DeclaredSection {
  /** Its id, its aliases, and the ids of the children that its view draws. The page's first view also has the empty name. */
  names: string[];
  /** The module of its view. */
  view: string;
  /** The module that declares it, which a page with several modes may load late. */
  source?: string;
  reads: string[];
  readsAlone?: true;
  isMainList?: true;
  /** The module with the figures of the phone home above it. */
  home?: string;
}

/** A phone home: the module of its figures, and the section that it names. By default it is its file's first. */
interface DeclaredHome {
  figures: string;
  section?: string;
}

export type SectionsOf = (page: Page) => DeclaredSection[];

function valueOf(object: ESTree.ObjectExpression, name: string): ESTree.Node | undefined {
  for (const property of object.properties) {
    if (property.type === 'Property' && property.key.type === 'Identifier' && property.key.name === name) {
      return property.value;
    }
  }
  return undefined;
}

const itemsOf = (node: ESTree.Node | undefined) => (node?.type === 'ArrayExpression' ? node.elements : []);

function textsAmong(nodes: (ESTree.Node | null | undefined)[]): string[] {
  return nodes.flatMap((node) => (node?.type === 'Literal' && typeof node.value === 'string' ? [node.value] : []));
}

function namesOf(section: ESTree.ObjectExpression): string[] {
  const borrowers = itemsOf(valueOf(section, 'children')).flatMap((child) =>
    child?.type === 'ObjectExpression' && !valueOf(child, 'view') ? namesOf(child) : [],
  );
  return [...textsAmong([valueOf(section, 'id'), ...itemsOf(valueOf(section, 'aliases'))]), ...borrowers];
}

/** The modules that a section needs beside the page's own script. */
export const modulesOf = ({ view, source = view }: Pick<DeclaredSection, 'view' | 'source'>) => [view, source];

/** The phone home that a file declares with an `import()`. */
function readHome(file: string, code: string): DeclaredHome | undefined {
  let home: DeclaredHome | undefined;
  new Visitor({
    Property({ key, value }) {
      if (key.type !== 'Identifier' || key.name !== 'phoneHome') return;
      const figures = /\bimport\(['"]([^'"]+)/.exec(code.slice(value.start, value.end))?.[1];
      const [section] = value.type === 'ObjectExpression' ? textsAmong([valueOf(value, 'section')]) : [];
      if (figures) home ??= { figures, ...(section && { section }) };
    },
  }).visit(parseSync(file, code).program);
  return home;
}

/** The sections in a file that have a written-out `id` and an `import()` in their `view`, which stays unresolved. */
export function readSections(file: string, code: string): DeclaredSection[] {
  const sections: DeclaredSection[] = [];
  const named = new Map<string, ESTree.Node>();
  const writtenOut = (node: ESTree.Node | undefined) => (node?.type === 'Identifier' ? named.get(node.name) : node);
  new Visitor({
    VariableDeclarator({ id, init }) {
      if (id.type === 'Identifier' && init) named.set(id.name, init);
    },
    ObjectExpression(object) {
      const loader = writtenOut(valueOf(object, 'view'));
      const view = loader && /\bimport\(['"]([^'"]+)/.exec(code.slice(loader.start, loader.end))?.[1];
      if (!view) return;
      const names = namesOf(object);
      if (names.length === 0) return;
      const reads = textsAmong(itemsOf(writtenOut(valueOf(object, 'firstReads'))));
      const marks = (['readsAlone', 'isMainList'] as const).filter((mark) => valueOf(object, mark));
      sections.push({ names, view, reads, ...Object.fromEntries(marks.map((mark) => [mark, true as const])) });
    },
  }).visit(parseSync(file, code).program);
  return sections;
}

const isFirstView = ({ names }: Pick<DeclaredSection, 'names'>) => names.includes('');

function withFirstView(sections: DeclaredSection[], { firstView }: Page): DeclaredSection[] {
  if (!firstView) return sections;
  const view = normalizePath(firstView);
  const first = sections.find((section) => section.view === view);
  if (!first) return [{ names: [''], view, reads: [] }, ...sections];
  return [{ ...first, names: [...first.names, ''] }, ...sections.filter((section) => section !== first)];
}

const folderOf = ({ file }: Pick<Page, 'file'>) => `${normalizePath(path.join(PAGES_ROOT, path.dirname(file)))}/`;

/** The files in a page's folder, without those of a page inside it: `/solvane/sms/` has sections of its own. */
export function filesOfPage(page: Pick<Page, 'file'>, pages: Pick<Page, 'file'>[], files: string[]): string[] {
  const folder = folderOf(page);
  const inner = pages.map(folderOf).filter((other) => other !== folder && other.startsWith(folder));
  return files.filter((file) => file.startsWith(folder) && !inner.some((other) => file.startsWith(other)));
}

/** Collects the sections that each page's own files declare. `of` answers once the modules are read. */
export function declaredSections(pages: Page[]): { plugin: Plugin; of: SectionsOf } {
  const byFile = new Map<string, DeclaredSection[]>();
  const homes = new Map<string, DeclaredHome>();

  function withHomes(sections: DeclaredSection[], files: string[]): DeclaredSection[] {
    const fronted = new Map(
      files.flatMap((file) => {
        const { figures, section: name } = homes.get(file) ?? {};
        const candidates = name ? sections.filter(({ names }) => names.includes(name)) : sections;
        const section = candidates.find(({ source }) => source === file) ?? candidates.find(isFirstView);
        return figures && section ? [[section, figures] as const] : [];
      }),
    );
    return sections.map((section) => {
      const home = fronted.get(section);
      return home ? { ...section, home } : section;
    });
  }

  function of(page: Page): DeclaredSection[] {
    const files = filesOfPage(page, pages, [...byFile.keys()]).toSorted();
    const sections = files.flatMap((file) => byFile.get(file) ?? []);
    return withHomes(withFirstView(sections, page), filesOfPage(page, pages, [...homes.keys()]));
  }

  const plugin: Plugin = {
    name: 'vexla:declared-sections',
    enforce: 'pre',
    transform: {
      filter: { id: /\.tsx?$/, code: /\bview(:| =) (async )?\(\) =>|\bphoneHome: / },
      async handler(code, file) {
        const home = readHome(file, code);
        const figures = home && (await this.resolve(home.figures, file))?.id;
        if (figures) homes.set(file, { ...home, figures });
        const sections = readSections(file, code);
        for (const section of sections) {
          section.view = (await this.resolve(section.view, file))?.id ?? section.view;
          section.source = file;
        }
        byFile.set(file, sections);
      },
    },
  };
  return { plugin, of };
}

/** The sections that must be fastest: the one that the page opens on, and its main lists. */
export const isMainSection = ({ names, isMainList }: Omit<DeclaredSection, 'view'>) =>
  isFirstView({ names }) || isMainList === true;
