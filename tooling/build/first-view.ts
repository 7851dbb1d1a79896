import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { normalizePath, type Plugin, type Rolldown } from 'vite';
import { SECTION_STARTS_ID, type SectionStarts } from '#contract/app/section-starts.ts';
import { EVERY_PAGE_CHUNKS } from './common-chunks.ts';
import { type DeclaredSection, isMainSection, modulesOf, type SectionsOf } from './declared-sections.ts';
import { runtimeAndShell } from './join-runtime.ts';
import { type Page, PAGES_ROOT, PROJECT_ROOT } from './pages.ts';

/** Gzipped bytes of script and style that may be needed before a view shows. */
const EVERY_PAGE_BUDGET = 85_000;
const MODULE_PAGE_BUDGET = 150_000;
const PUBLIC_PAGE_BUDGET = 50_000;

/** The head script asks for these too. Left in the page they would take all six connections before the session check. */
const LESSER_PRELOADS = /\s*<link rel="modulepreload"[^>]*"\/assets\/(?!shell-)[^>]*>/g;

const PHONE_HOME = normalizePath(path.join(PROJECT_ROOT, 'web/shell/phone/phone-home.tsx'));

const SHELL_PRELOAD = /\s*<link rel="modulepreload"[^>]*"\/assets\/shell-[^>]*>/;

/** The largest file is on its way while the rest of the page still comes. */
function withShellFirst(html: string): string {
  const [preload = ''] = SHELL_PRELOAD.exec(html) ?? [];
  return html.replace(preload, '').replace('<meta charset="utf-8">', (first) => first + preload);
}

export interface FirstViewSize {
  address: string;
  bytes: number;
  budget: number;
  files: number;
}

export const isOverBudget = ({ bytes, budget }: FirstViewSize) => bytes > budget;

export function describeSize({ address, bytes, budget, files }: FirstViewSize): string {
  const weight = `${(bytes / 1000).toFixed(1)} of ${budget / 1000} kB`;
  return `${address.padEnd(40)} ${weight.padStart(16)} in ${files} files`;
}

/** Answers questions about a finished bundle, working each thing out once. */
function surveyBundle(bundle: Rolldown.OutputBundle) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
  const joined = runtimeAndShell(bundle)?.runtime.fileName;
  const owners = new Map(chunks.flatMap((chunk) => chunk.moduleIds.map((id) => [id, chunk.fileName])));
  const facades = new Map(chunks.map((chunk) => [chunk.facadeModuleId, chunk.fileName]));
  const sizes = new Map<string, number>();

  /** The given files, and every script and style sheet that must arrive before they can run. */
  function withImports(roots: (string | undefined)[]): Set<string> {
    const files = new Set(roots.filter((name) => name !== undefined));
    for (const name of files) {
      const file = bundle[name];
      if (file?.type !== 'chunk') continue;
      for (const needed of [...file.imports, ...(file.viteMetadata?.importedCss ?? [])]) files.add(needed);
    }
    if (joined) files.delete(joined);
    return files;
  }

  function gzippedSize(name: string): number {
    const file = bundle[name];
    if (file && !sizes.has(name)) sizes.set(name, gzipSync(file.type === 'chunk' ? file.code : file.source).length);
    return sizes.get(name) ?? 0;
  }

  return {
    /** Without the preload of a file that another has taken in. */
    cleaned: (html: string) =>
      joined ? html.replace(new RegExp(`\\s*<link rel="modulepreload"[^>]*${joined}[^>]*>`), '') : html,
    everyPageFiles: withImports(
      chunks.map((chunk) => (EVERY_PAGE_CHUNKS.includes(chunk.name) ? chunk.fileName : undefined)),
    ),
    gzippedSize,
    filesFor: (...sources: string[]) => withImports(sources.flatMap((id) => [facades.get(id), owners.get(id)])),
    weigh(address: string, files: Set<string>, budget: number): FirstViewSize {
      return {
        address,
        budget,
        files: files.size,
        bytes: [...files].reduce((sum, name) => sum + gzippedSize(name), 0),
      };
    },
  };
}

type Survey = ReturnType<typeof surveyBundle>;

function startsTag(sections: DeclaredSection[], entryFiles: Set<string>, { filesFor, gzippedSize }: Survey): string {
  // A page that starts in a mode which is declared late waits for all that are.
  const late = sections.flatMap(({ source }) => (source && !filesFor(source).isSubsetOf(entryFiles) ? source : []));
  const filesOf = ({ view, source }: DeclaredSection) =>
    entryFiles.union(filesFor(view, ...(source && late.includes(source) ? late : [])));
  // What the frame needs goes first, then a phone's home, so that they are drawn while the section's code still comes. Of
  // each kind the largest lead: they keep the line busy while the small ones take turns on the other connections.
  const homeFilesOf = ({ home }: DeclaredSection) => (home ? filesFor(PHONE_HOME, home) : new Set<string>());
  const allFiles = new Set(sections.flatMap((section) => [...filesOf(section), ...homeFilesOf(section)]));
  const homeFiles = new Set(sections.flatMap((section) => [...homeFilesOf(section)]));
  const turns = [entryFiles, homeFiles, allFiles];
  const turnOf = (file: string) => turns.findIndex((its) => its.has(file));
  const files = [...allFiles].toSorted(
    (first, second) => turnOf(first) - turnOf(second) || gzippedSize(second) - gzippedSize(first),
  );
  const placesOf = (some: Set<string>) => [...some].map((file) => files.indexOf(file));
  const starts: SectionStarts = {
    files,
    sections: sections.map((section) => ({
      names: section.names,
      files: placesOf(filesOf(section)),
      ...(section.home && { homeFiles: placesOf(homeFilesOf(section)) }),
      reads: section.reads,
      ...(section.readsAlone && { readsAlone: section.readsAlone }),
      ...(section.isMainList && { isMainList: section.isMainList }),
    })),
  };
  return `<script type="application/json" id="${SECTION_STARTS_ID}">${JSON.stringify(starts)}</script>`;
}

export function sectionAddress(page: Page, { names }: Pick<DeclaredSection, 'names'>): string {
  return names.includes('') ? page.address : `${page.address}?tab=${names[0]}`;
}

/** Tells each page's head script what its sections need, and reports what the main ones weigh. */
export function firstView(pages: Page[], sectionsOf: SectionsOf, onMeasured: (size: FirstViewSize) => void): Plugin {
  let survey: Survey | undefined;

  function surveyOnce(bundle: Rolldown.OutputBundle) {
    if (survey) return survey;
    survey = surveyBundle(bundle);
    if (pages.length > 1) onMeasured(survey.weigh('Every module page', survey.everyPageFiles, EVERY_PAGE_BUDGET));
    return survey;
  }

  return {
    name: 'vexla:first-view',
    transformIndexHtml: {
      order: 'post',
      handler(built, { filename, bundle, chunk }) {
        const page = pages.find(({ file }) => path.join(PAGES_ROOT, file) === path.normalize(filename));
        if (!page || !bundle) return built;
        const { cleaned, filesFor, weigh } = surveyOnce(bundle);
        const html = cleaned(built);
        const entryFiles = filesFor(chunk?.facadeModuleId ?? filename);
        const budget = page.signedIn || page.isPortal ? MODULE_PAGE_BUDGET : PUBLIC_PAGE_BUDGET;
        const sections = sectionsOf(page);

        if (page.isPortal) onMeasured(weigh(`${page.address} (sign-in)`, entryFiles, PUBLIC_PAGE_BUDGET));
        if (!page.firstView) onMeasured(weigh(page.address, entryFiles, budget));
        for (const section of sections.filter(isMainSection)) {
          onMeasured(weigh(sectionAddress(page, section), entryFiles.union(filesFor(...modulesOf(section))), budget));
        }
        // A portal's view is not preloaded, or its sign-in would wait for it.
        if (sections.length === 0 || page.isPortal) return html;
        const starts = startsTag(sections, entryFiles, surveyOnce(bundle));
        // It must stand before the head script, which reads it.
        const withStarts = html.replace('<script>', () => `${starts}<script>`);
        return page.firstView ? withShellFirst(withStarts.replaceAll(LESSER_PRELOADS, '')) : withStarts;
      },
    },
  };
}
