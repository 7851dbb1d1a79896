/**
 * Lists what a production server must add to serve these pages: the requests that are our own choice, and the demands
 * that known ones carry in comments beginning with "Production:". `npm run requests` prints the list and writes it below
 * the introduction of docs/production.md; with `--check` it only says whether that document is up to date.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import { globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { PROJECT_ROOT } from './build/pages.ts';

const DOCUMENT = path.join(PROJECT_ROOT, 'docs/production.md');
const LIST_START = '## The requests to add';
const CACHE = path.join(PROJECT_ROOT, 'node_modules/.cache/requests');
const DEMAND = 'Production: ';

/** Printed by the compiler, which alone knows the entries that `RecordRequests` makes and what an alias stands for. */
const PROBE = `import type { Requests } from '../../../contract/requests.ts';
null! as {
  [
    At in keyof Requests as Requests[At] extends { sandbox: true }
      ? never
      : Requests[At] extends { own: true }
        ? At
        : never
  ]: { [Key in Exclude<keyof Requests[At], 'own' | 'updates' | 'sends'>]: Requests[At][Key] };
} satisfies never;
`;

const PROBE_SETTINGS = {
  extends: '../../../tsconfig.json',
  include: ['probe.ts', '../../../contract/**/*-requests.ts'],
  compilerOptions: { noErrorTruncation: true, exactOptionalPropertyTypes: true, incremental: false },
};

interface Entry {
  address: string;
  shape: string;
}

/** The members of `{ 'GET /a': { … }; 'GET /b': … }`, as the compiler prints that type. */
function membersOf(type: string): Entry[] {
  const members: Entry[] = [];
  let depth = 0;
  let start = 0;
  let quote = '';
  for (let at = 0; at < type.length; at += 1) {
    const letter = type[at]!;
    if (quote) {
      if (letter === quote) quote = '';
    } else if (letter === '"' || letter === "'") quote = letter;
    else if ('{(['.includes(letter)) {
      depth += 1;
      if (depth === 1) start = at + 1;
    } else if ('})]'.includes(letter)) depth -= 1;
    else if (letter === ';' && depth === 1) {
      const member = /^\s*["'](.+?)["']: (.*)$/s.exec(type.slice(start, at));
      if (!member) throw new Error(`Not an entry: ${type.slice(start, at)}`);
      members.push({ address: member[1]!, shape: member[2]! });
      start = at + 1;
    }
  }
  return members;
}

/** A field that may be undefined is one that may be absent. */
const withoutUndefined = (shape: string) =>
  shape.replaceAll(/(\w): ([^;{}]*) \| undefined;/g, '$1?: $2;').replaceAll(' | undefined', '');

/** Requests to the same record stand together. */
const placeOf = ({ address }: Entry) => address.replace(/(\S+) (.*)/, '$2 $1');

function readOwnEntries(): Entry[] {
  mkdirSync(CACHE, { recursive: true });
  writeFileSync(path.join(CACHE, 'probe.ts'), PROBE);
  writeFileSync(path.join(CACHE, 'tsconfig.json'), JSON.stringify(PROBE_SETTINGS));
  const compiler = path.join(PROJECT_ROOT, 'node_modules/typescript/bin/tsc');
  const { stdout } = spawnSync(process.execPath, [compiler, '-p', CACHE], {
    encoding: 'utf8',
    maxBuffer: 64 * 1024 * 1024,
  });
  const printed = /probe\.ts.* error TS1360: Type '(.*)' does not satisfy the expected type 'never'/s.exec(stdout);
  if (!printed) throw new Error(`The compiler did not name the requests:\n${stdout}`);
  return membersOf(withoutUndefined(printed[1]!)).toSorted((one, other) => placeOf(one).localeCompare(placeOf(other)));
}

const withoutMark = (text: string) =>
  text.replace(new RegExp(`${DEMAND}(.)`), (_, first: string) => first.toUpperCase());

interface Comment {
  /** The folder of `contract/` that it is in. */
  module: string;
  /** All of it, and from its demand on, if it has one. */
  whole: string;
  text: string;
  /** The request, type or field that follows. */
  about: string;
}

const NAMED = /^\s*(?:export )?(?:declare )?(?:const |interface |type )?(?:['`]([A-Z]+ \/[^'`]*)['`]|(\w+)\??)/;

const DECLARED = /^(?:export )?(?:type|interface) (\w+)/;

/** A field alone says little: `status` becomes `status of DocumentQuery`. */
function subjectOf(lines: string[], at: number): string {
  const [, address, name] = NAMED.exec(lines[at] ?? '') ?? [];
  if (address) return address;
  if (!name)
    return (
      lines
        .slice(0, at)
        .map((line) => DECLARED.exec(line)?.[1])
        .findLast(Boolean) ?? ''
    );
  const indent = lines[at]!.search(/\S/);
  if (!indent) return name;
  const around = lines.slice(0, at).findLastIndex((line) => /\S/.test(line) && line.search(/\S/) < indent);
  const outer = around < 0 ? '' : subjectOf(lines, around);
  return outer ? `${name} of ${outer}` : name;
}

const contractFiles = globSync('contract/**/*.ts', { cwd: PROJECT_ROOT })
  .filter((file) => !file.endsWith('.test.ts'))
  .toSorted()
  .map((file) => ({
    module: file.split(path.sep).slice(0, -1).slice(0, 2).join('/'),
    source: readFileSync(path.join(PROJECT_ROOT, file), 'utf8'),
  }));

const comments: Comment[] = contractFiles.flatMap(({ module, source }) => {
  const lines = source.split('\n');
  return [...source.matchAll(/\/\*\*(.*?)\*\//gs)].map(({ 0: comment, 1: body = '', index }) => {
    const next = source.slice(0, index + comment.length).split('\n').length;
    const paragraphs = body.split(/\n\s*\*\s*\n/).map((text) =>
      text
        .replaceAll(/\s*\n\s*\*? ?/g, ' ')
        .replace(/^[\s*]+/, '')
        .trim(),
    );
    // A demand goes on to the comment's end.
    const demand = paragraphs.findIndex((paragraph) => paragraph.includes(DEMAND));
    const text = paragraphs.slice(Math.max(demand, 0)).join(' ');
    return { module, whole: paragraphs.join(' '), text, about: subjectOf(lines, next) };
  });
});

/** Where an entry is written, or for a made one, where its set names the start of the path. */
function moduleOf(address: string): string {
  const segments = address.replace(/^\S+ /, '').split('/');
  const starts = segments.map((_segment, place) => segments.slice(0, segments.length - place).join('/'));
  for (const name of [address, ...starts]) {
    const file = contractFiles.find(({ source }) => source.includes(`'${name}'`));
    if (file) return file.module;
  }
  throw new Error(`No file of contract/ names ${address}`);
}

/** One block for each list, in the notation of `contract/`, so that its formatter can lay them out. */
function formatted(lists: Entry[][]): string[] {
  const blocks = lists.map((entries) => {
    const members = entries.map(({ address, shape }) => {
      const comment = comments.find(({ about }) => about === address);
      return `${comment ? `/** ${withoutMark(comment.whole)} */\n` : ''}'${address}': ${shape};`;
    });
    return `interface Requests {\n${members.join('\n')}\n}\n`;
  });
  const formatter = path.join(PROJECT_ROOT, 'node_modules/oxfmt/bin/oxfmt');
  const text = execFileSync(process.execPath, [formatter, '--stdin-filepath=requests.ts'], {
    cwd: PROJECT_ROOT,
    encoding: 'utf8',
    input: blocks.join(''),
  });
  return text.split(/^(?=interface)/m);
}

function listOf(entries: Entry[]): string {
  const own = new Set(entries.map(({ address }) => address));
  const byModule = Map.groupBy(entries, ({ address }) => moduleOf(address));
  const demands = comments.filter(({ text, about }) => text.includes(DEMAND) && !own.has(about));
  const demandsByModule = Map.groupBy(demands, ({ module }) => module);
  const added = [...byModule].toSorted(([one], [other]) => one.localeCompare(other));
  const blocks = formatted(added.map(([, own]) => own));

  const parts = [
    LIST_START,
    `${entries.length} requests. Types that are only named stand in the same folder of \`contract/\`.`,
    added.map(([module, { length }]) => `- \`${module}\`: ${length}`).join('\n'),
    ...added.flatMap(([module], at) => [`### \`${module}\``, `\`\`\`ts\n${blocks[at]}\`\`\``]),
    '## What known requests must learn',
    ...[...demandsByModule]
      .toSorted(([one], [other]) => one.localeCompare(other))
      .flatMap(([module, known]) => [
        `### \`${module}\``,
        known.map(({ about, text }) => `- \`${about}\`: ${withoutMark(text)}`).join('\n'),
      ]),
  ];
  return `${parts.join('\n\n')}\n`;
}

const before = readFileSync(DOCUMENT, 'utf8');
const document = before.slice(0, before.indexOf(LIST_START)) + listOf(readOwnEntries());
if (!process.argv.includes('--check')) {
  writeFileSync(DOCUMENT, document);
  console.log(document.slice(document.indexOf(LIST_START)));
} else if (document !== before) {
  console.log('docs/production.md is out of date. Run `npm run requests`.');
  process.exitCode = 1;
}
