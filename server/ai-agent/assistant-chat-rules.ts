// Any member may ask for any of these. The route behind a tool decides whether they may have it.
import { inBoth } from '#contract/both-languages.ts';
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { parseCsv } from '#contract/files/csv.ts';
import { type ChatAnswer, type ChatRule, type ChatTurn, defineChatRules } from '#server/outside/language-model.ts';
import { RECORD_KINDS, type RecordKind } from './agent-tools.ts';

/**
 * Words allowed between verb and noun, as in "list all my customers". Each brings its own trailing
 * space, so the group can also match nothing.
 */
const FILLERS = String.raw`(?:(?:me|all|my|our|the|an?|new|two|three|four|\d+) )*`;
/**
 * In Swahili these words follow the noun, as in "wateja wangu wote", so each brings a leading
 * space instead.
 */
const SWAHILI_FILLERS = '(?: (?:wangu|zangu|wote|zote|mpya|wapya|wawili|watatu))*';

/**
 * The noun is the first capture group, and a group in `ending` comes second. The answers read the
 * match by these positions, so neither the verbs nor a kind's `words` may contain a capturing
 * group.
 */
function askingFor(verbs: string, kinds: readonly RecordKind[], ending: string): RegExp {
  const nouns = kinds.map(({ words }) => words.source).join('|');
  return new RegExp(String.raw`\b(?:${verbs}) ${FILLERS}(${nouns})${SWAHILI_FILLERS}${ending}`, 'i');
}

/**
 * Finds the kind again from the captured noun. The patterns are not anchored, so the first kind in
 * the table that matches wins.
 */
const kindNamed = (word = '') => RECORD_KINDS.find(({ words }) => words.test(word));

/**
 * The ending is anchored, so only a question that stops after the noun matches: "Export my items
 * as CSV" does, "List my customers who owe money" does not.
 */
function readRule(verbs: string, tool: 'list' | 'export', example: string, text: string): ChatRule {
  return {
    asks: askingFor(verbs, RECORD_KINDS, String.raw`(?: (?:as|to|kama) (?:csv|a file))?\W*$`),
    example,
    modules: 'any-member',
    // For "Orodhesha wateja wangu" the noun is "wateja", which gives the call `customers.list`.
    answer: (_context, [, noun]) => ({ text, calls: [{ name: `${kindNamed(noun)?.plural}.${tool}`, arguments: {} }] }),
  };
}

/**
 * Makes one `create` call for each name, so that every record can be approved or rejected
 * separately.
 */
function proposeRecords([, noun, listed = '']: RegExpExecArray): ChatAnswer {
  const kind = kindNamed(noun);
  // Only several records are a list: one name may well hold "and".
  const isSeveral = /s$|^wa/i.test(noun ?? '');
  // With "customers" or "wateja" the text is split; with "customer" or "mteja" it stays one name.
  // A leading quote and any closing quotes or full stops are then removed, so `"Kilimo Ltd".`
  // becomes `Kilimo Ltd`.
  const names = (isSeveral ? listed.split(/,| and | na /) : [listed]).map((name) =>
    name.trim().replaceAll(/^"|[".]+$/g, ''),
  );
  // "Juma, and Asha" leaves an empty piece between the comma and "and", which is dropped here. The
  // name goes into the kind's first field: displayName for customers, name for items.
  const calls = names.filter(Boolean).map((name) => ({
    name: `${kind?.plural}.create`,
    arguments: { [kind?.fields[0] ?? 'name']: name },
  }));
  return {
    text: inBoth(['Nothing is saved until you approve it.', 'Hakuna kinachohifadhiwa hadi uidhinishe.']),
    calls,
  };
}

/** The page's lines read `- <key> | label=<label> | module=<module>`, and a tab's has ` | tab=<tab>` after that. */
function offersOf(pageContext = '') {
  // The `m` flag matches line by line, and lines of another form are skipped. The label may
  // contain spaces, as it runs up to ` | module=`.
  const lines = pageContext.matchAll(/^- (\S+) \| label=(.+?) \| module=(\S+)(?: \| tab=(\S+))?$/gm);
  return [...lines].map(([, actionKey, label = '', module, tab]) => ({
    label,
    isSection: tab !== undefined,
    call: tab
      ? { name: 'frontend.navigate', arguments: { module, tab } }
      : { name: 'frontend.trigger_action', arguments: { actionKey } },
  }));
}

/**
 * Looks for a label in three steps: the exact name, then the longest label contained in the
 * request, then the first label that contains the request. With the labels "invoice" and "new
 * invoice", asking for "new invoice please" finds the second.
 */
function proposeOpening(named: string, pageContext: string | undefined): ChatAnswer {
  const wanted = named.toLowerCase();
  // Modules can be opened from any page. An underscore in a key becomes a space in the label that
  // is compared, and a hyphen in the argument.
  const modules = MODULE_KEYS.map((key) => ({
    label: key.replaceAll('_', ' '),
    call: { name: 'frontend.navigate', arguments: { module: key.replaceAll('_', '-') } },
  }));
  // The page's own offers stand before the modules, so they win when labels are equal.
  const offers = [...offersOf(pageContext), ...modules].map(({ label, call }) => ({
    label: label.toLowerCase(),
    call,
  }));
  const found =
    offers.find(({ label }) => label === wanted) ??
    offers
      .filter(({ label }) => wanted.includes(label))
      .toSorted((one, other) => other.label.length - one.label.length)[0] ??
    offers.find(({ label }) => label.includes(wanted));
  return found
    ? { text: inBoth(['I can open that for you.', 'Naweza kukufungulia hiyo.']), calls: [found.call] }
    : { text: inBoth(['This page offers nothing of that name.', 'Ukurasa huu hauna kitu chenye jina hilo.']) };
}

/** Lists what the page itself declares, in the language of the question. */
function describePage(question: string, pageContext: string | undefined): ChatAnswer {
  // The question is the matched phrase, not the whole message. The Swahili form of the rule always
  // contains "nini" and the English form never does.
  const isSwahili = /nini/i.test(question);
  const offers = offersOf(pageContext);
  // Returns an array so that a heading without labels disappears when it is spread into the parts.
  // The set removes repeated labels.
  const listed = (heading: string, ofSections: boolean) => {
    const labels = new Set(offers.filter(({ isSection }) => isSection === ofSections).map(({ label }) => label));
    return labels.size > 0 ? [`**${heading}:** ${[...labels].join(', ')}.`] : [];
  };
  if (offers.length === 0) {
    return {
      text: isSwahili
        ? 'Sioni ukurasa kutoka hapa. Niulize kwenye "Hali ya AI" ya ukurasa husika.'
        : 'I see no page from here. Ask me in "AI mode" on the page that you mean.',
    };
  }
  const parts = isSwahili
    ? [
        ...listed('Unachoweza kufanya hapa', false),
        ...listed('Sehemu za ukurasa huu', true),
        'Sema "Fungua" na jina lolote kati ya haya, nami nitalifungua.',
      ]
    : [
        ...listed('What you can do here', false),
        ...listed('Sections of this page', true),
        'Say "Open" with any of these names, and I will open it.',
      ];
  return { text: parts.join('\n\n') };
}

/**
 * Reads one product: the first row under the headers of the first CSV file in the turn.
 */
function readProduct(turn: ChatTurn | undefined): ChatAnswer {
  const file = turn?.files?.find(({ filename }) => /\.csv$/i.test(filename));
  // Without a file, a header or a row the defaults leave every cell empty, and the check of the
  // name below gives the answer.
  const [headers = [], row = []] = parseCsv(Buffer.from(file?.base64Data ?? '', 'base64').toString());
  // The first header that matches decides the column. Without a match the index is -1, which finds
  // no cell and gives an empty string.
  const cell = (heading: RegExp) => row[headers.findIndex((header) => heading.test(header))]?.trim() ?? '';
  // Keeps only digits and points, so "TZS 1,500" becomes 1500. A cell without a usable number
  // becomes 0.
  const figure = (heading: RegExp) => Number(cell(heading).replaceAll(/[^\d.]/g, '')) || 0;
  const product = {
    name: cell(/name|product|item|jina|bidhaa/i),
    description: cell(/description|maelezo/i),
    price: figure(/price|bei/i),
    sku: cell(/sku|code/i),
    category: cell(/category|kundi/i),
    unit: cell(/^unit$|kipimo/i),
    stock: figure(/stock|quantity|idadi/i),
  };
  if (!product.name)
    return {
      text: inBoth([
        'I can read a product only from a CSV file that has a "name" column.',
        'Ili nisome bidhaa, faili liwe la CSV na liwe na safu ya "jina".',
      ]),
    };
  // The call already holds its result, so takeUpCalls marks it as executed and runTool never sees
  // it; `products` is not a record kind.
  return {
    text: inBoth(['This is the first product of the file.', 'Hii ni bidhaa ya kwanza ya faili.']),
    calls: [{ name: 'products.read', arguments: {}, result: { product } }],
  };
}

/**
 * Each answer unpacks the match of its own `asks`, so a change to the capture groups of one must
 * be made in the other too.
 */
export const assistantChatRules = defineChatRules([
  readRule(
    'list|show|orodhesha|onyesha',
    'list',
    inBoth([
      'List my customers (or suppliers, items, invoices, employees)',
      'Orodhesha wateja wangu (au wasambazaji, bidhaa, ankara, wafanyakazi)',
    ]),
    inBoth(['These are the records that you may see.', 'Hizi ni rekodi unazoruhusiwa kuona.']),
  ),
  readRule(
    'export|download|hamisha|pakua',
    'export',
    inBoth(['Export my items', 'Pakua bidhaa zangu']),
    inBoth(['The file holds the records that you may see.', 'Faili lina rekodi unazoruhusiwa kuona.']),
  ),
  {
    asks: askingFor(
      'create|add|ongeza|unda',
      RECORD_KINDS.filter(({ isCreatable }) => isCreatable),
      '(?: (?:named|called|anayeitwa))?:? (.+)',
    ),
    example: inBoth(['Create the customer Kilimo Ltd', 'Ongeza mteja Kilimo Ltd']),
    modules: 'any-member',
    answer: (_context, question) => proposeRecords(question),
  },
  {
    asks: /\b(?:open|go to|navigate to|switch to|fungua|nenda kwenye) (?:the |an? )?(.+?)(?: (?:form|tab|page))?\W*$/i,
    example: inBoth(['Open the new invoice form', 'Fungua ankara mpya']),
    modules: 'any-member',
    // The page context is read from the last turn, where takeTurn puts it. Stored messages keep it
    // inside their content instead.
    answer: (_context, [, named = ''], conversation) => proposeOpening(named, conversation.at(-1)?.pageContext),
  },
  {
    asks: /\b(?:what can (?:i|we) do (?:here|on this page)|(?:na|tuna)weza kufanya nini (?:hapa|kwenye ukurasa huu))\b/i,
    example: inBoth(['What can I do on this page?', 'Naweza kufanya nini hapa?']),
    modules: 'any-member',
    answer: (_context, [question], conversation) => describePage(question, conversation.at(-1)?.pageContext),
  },
  {
    // The names of the attached files end the question.
    asks: /^[^]*\n.+\.(?:csv|xlsx?|pdf|docx?|png|jpe?g|webp|gif)$/i,
    example: inBoth([
      'Attach a CSV file, and I read a product from it',
      'Ambatisha faili la CSV, nami nitasoma bidhaa kutoka humo',
    ]),
    modules: 'any-member',
    answer: (_context, _question, conversation) => readProduct(conversation.at(-1)),
  },
]);
