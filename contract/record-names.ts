/*
 * Holds the English and Swahili names of records, so that a message can speak of one and a table
 * can be listed in Swahili. Six lists group the nouns by the Swahili class of their singular;
 * `RECORD_NAMES` merges them, and its keys are the nouns that messages accept. `notFound` and
 * `thisOne` both go through `swahiliOf`, which joins the name from the merged record to the
 * agreeing words of the list that holds the noun. `tableInSwahili` searches the merged record
 * first, then `OTHER_TABLES`. The types for table names come from the same English words, so a new
 * entry extends them too.
 */
import { capitalise, type Words } from './wording.ts';

/**
 * What each kind of record is called: several of them in English, then one and several in Swahili. Their table bears
 * the first name, or the key. The lists are the classes of the Swahili nouns, which other words follow.
 */
type Names = Record<string, readonly [severalInEnglish: string, one: string, several: string]>;

/**
 * Nouns that agree as persons do: `hakupatikana`, `huyu`. Meaning decides here, not the prefix:
 * `kibarua` begins like the nouns of `likeGroup`, and `dereva` lacks the usual `m-`. The singular
 * is what counts, since the messages use the second name; the third stands alone as the title of a
 * table and may be another word, as `wafanyakazi` for `worker`. `as const satisfies Names` checks
 * that an entry has its three texts, yet keeps them as literals. Without the literals, the types
 * for table names would widen to any string.
 */
const likePerson = {
  admin: ['admins', 'msimamizi', 'wasimamizi'],
  candidate: ['recruiting candidates', 'mwombaji', 'waombaji kazi'],
  client: ['clients', 'mteja', 'wateja'],
  'committee member': ['committee members', 'mwanakamati', 'wanakamati'],
  customer: ['customers', 'mteja', 'wateja'],
  driver: ['drivers', 'dereva', 'madereva'],
  employee: ['employees', 'mfanyakazi', 'wafanyakazi'],
  farmer: ['farmers', 'mkulima', 'wakulima'],
  guarantor: ['guarantors', 'mdhamini', 'wadhamini'],
  guest: ['guests', 'mgeni', 'wageni'],
  'hotel guest': ['hotel guests', 'mgeni', 'wageni'],
  lead: ['leads', 'mtarajiwa', 'wateja watarajiwa'],
  member: ['members', 'mwanachama', 'wanachama'],
  party: ['parties', 'mhusika', 'wahusika'],
  person: ['people', 'mtu', 'watu'],
  provider: ['providers', 'mtoa huduma', 'watoa huduma'],
  recipient: ['recipients', 'mpokeaji', 'wapokeaji'],
  'referral partner': ['referral partners', 'mshirika wa uelekezaji', 'washirika wa uelekezaji'],
  referrer: ['referrers', 'mwalikaji', 'waalikaji'],
  vendor: ['vendors', 'msambazaji', 'wasambazaji'],
  visitor: ['visitors', 'mgeni', 'wageni'],
  'wholesale customer': ['wholesale customers', 'mteja wa jumla', 'wateja wa jumla'],
  worker: ['workers', 'kibarua', 'wafanyakazi'],
} as const satisfies Names;

/**
 * Nouns that take `haikupatikana` and `hii`. The noun itself often stays the same for one and
 * several, so the word after it shows the number: `ankara ya manunuzi`, `ankara za manunuzi`. In a
 * phrase the first noun decides the list, not the thing that the record is about: a `tyre record`
 * is `rekodi ya tairi`, and the verb follows `rekodi`. The first name need not be the plural of
 * the key: `priced item` bears `boq`, and `trash item` bears `trash`. It is what `tableInSwahili`
 * compares, so it has to stay in step with the name of the table.
 */
const likeInvoice = {
  account: ['accounts', 'akaunti', 'akaunti'],
  action: ['actions', 'rekodi', 'shughuli'],
  activity: ['activities', 'shughuli', 'shughuli'],
  'activity record': ['activity records', 'rekodi ya shughuli', 'kumbukumbu za shughuli'],
  'ad account': ['ad accounts', 'akaunti ya matangazo', 'akaunti za matangazo'],
  'ad set': ['ad sets', 'seti ya matangazo', 'seti za matangazo'],
  admission: ['admissions', 'rekodi ya kuingia', 'walioingia'],
  appointment: ['appointments', 'miadi', 'miadi'],
  'attendance record': ['attendance', 'rekodi ya mahudhurio', 'mahudhurio'],
  audience: ['audiences', 'hadhira', 'hadhira'],
  'audit record': ['audit', 'rekodi ya ukaguzi', 'kumbukumbu za ukaguzi'],
  automation: ['email automations', 'kampeni ya kiotomatiki', 'barua pepe za kiotomatiki'],
  backup: ['backups', 'nakala rudufu', 'nakala rudufu'],
  bill: ['bills', 'bili', 'bili'],
  blob: ['blobs', 'data', 'data ya programu'],
  'blog post': ['blog posts', 'makala', 'makala za blogu'],
  'bot return': ['bot returns', 'ripoti ya BOT', 'ripoti za BOT'],
  'budget pool': ['budget pools', 'bajeti', 'mafungu ya bajeti'],
  call: ['calls', 'simu', 'simu'],
  'callback event': ['callback events', 'taarifa ya malipo', 'majibu ya malipo'],
  campaign: ['campaigns', 'kampeni', 'kampeni'],
  card: ['cards', 'kadi', 'kadi'],
  case: ['cases', 'kesi', 'kesi'],
  'case expense': ['case expenses', 'gharama ya shauri', 'gharama za mashauri'],
  'case status': ['case statuses', 'hali ya shauri', 'hali za mashauri'],
  'catalog item': ['hosting catalog', 'huduma', 'huduma za hosting'],
  'checklist task': ['lifecycle tasks', 'kazi', 'kazi za kuanza na kuondoka'],
  'clearing charge': ['clearing charges', 'tozo ya ugomboaji', 'tozo za ugomboaji'],
  'clearing job': ['clearing jobs', 'kazi ya ugomboaji', 'kazi za ugomboaji'],
  'clearing quotation': ['clearing quotations', 'nukuu ya ugomboaji', 'nukuu za ugomboaji'],
  'clearing rate card': ['clearing rate cards', 'bei ya ugomboaji', 'bei za ugomboaji'],
  collateral: ['collaterals', 'dhamana', 'dhamana'],
  'collection action': ['collection actions', 'hatua ya ukusanyaji', 'hatua za ukusanyaji'],
  'collection case': ['collection cases', 'kesi ya ukusanyaji', 'kesi za ukusanyaji'],
  committee: ['committees', 'kamati', 'kamati'],
  company: ['companies', 'kampuni', 'kampuni'],
  'compliance document': ['compliance documents', 'hati ya gari', 'hati za uzingatiaji'],
  contact: ['contacts', 'anwani', 'anwani'],
  coupon: ['coupons', 'kuponi', 'kuponi'],
  'credit report': ['credit reports', 'ripoti ya mkopo', 'ripoti za mikopo'],
  'custom field': ['custom fields', 'sehemu maalum', 'sehemu maalum'],
  'customs bond': ['customs bonds', 'dhamana ya forodha', 'dhamana za forodha'],
  'customs milestone': ['customs milestones', 'hatua ya forodha', 'hatua za forodha'],
  'damage record': ['damage records', 'rekodi ya uharibifu', 'uharibifu'],
  delivery: ['notification deliveries', 'taarifa iliyotumwa', 'taarifa zilizotumwa'],
  department: ['departments', 'idara', 'idara'],
  destination: ['destinations', 'seva ya kuhamia', 'seva za kuhamia'],
  'device profile': ['device profiles', 'mashine ya risiti', 'mashine za risiti'],
  'diary entry': ['site diary', 'rekodi ya siku', 'kumbukumbu za siku'],
  document: ['documents', 'hati', 'hati'],
  draft: ['drafts', 'rasimu', 'rasimu'],
  'draft outcome': ['draft outcomes', 'rasimu', 'matokeo ya rasimu'],
  'driver float': ['driver floats', 'fedha ya dereva', 'fedha za safari za madereva'],
  'driver log': ['driver logs', 'rekodi ya dereva', 'kumbukumbu za madereva'],
  'driver scorecard': ['driver scorecards', 'kadi ya alama', 'alama za madereva'],
  'engagement report': ['engagement reports', 'ripoti ya mteja', 'ripoti za kazi'],
  entry: ['entries', 'rekodi', 'rekodi'],
  filing: ['filings', 'nyaraka', 'mawasilisho'],
  'filing task': ['filing tasks', 'kazi', 'kazi'],
  'finance link': ['finance links', 'rekodi ya fedha', 'miunganisho ya fedha'],
  form: ['recruiting forms', 'fomu', 'fomu za ajira'],
  format: ['formats', 'aina ya faili', 'aina za faili'],
  'fuel anomaly': ['fuel anomalies', 'hitilafu ya mafuta', 'hitilafu za mafuta'],
  'fuel log': ['fuel logs', 'rekodi ya mafuta', 'mafuta'],
  'funnel event': ['funnel events', 'rekodi ya hatua', 'matukio ya mifumo ya mauzo'],
  gateway: ['gateways', 'njia ya malipo', 'njia za malipo'],
  'Google connection': ['Google connections', 'akaunti ya Google', 'akaunti za Google'],
  'google link': ['google links', 'akaunti ya Google', 'akaunti za Google'],
  grant: ['grants', 'ruhusa', 'ruhusa'],
  'handover check': ['handover checks', 'rekodi ya makabidhiano', 'ukaguzi wa makabidhiano'],
  hearing: ['hearings', 'tarehe ya shauri', 'vikao vya mahakama'],
  'hearing report': ['hearing reports', 'ripoti ya shauri', 'ripoti za vikao'],
  holding: ['stock holdings', 'stoki', 'stoki'],
  'hotel folio': ['hotel folios', 'bili ya mgeni', 'bili za wageni'],
  'hotel reservation': ['hotel reservations', 'nafasi iliyowekwa', 'nafasi zilizowekwa'],
  'hotel room type': ['hotel room types', 'aina ya chumba', 'aina za vyumba'],
  'hotel shift': ['hotel shifts', 'zamu', 'zamu'],
  'hotel snapshot': ['hotel snapshots', 'nakala ya hoteli', 'picha za takwimu'],
  'hotel task': ['hotel tasks', 'kazi ya usafi', 'kazi'],
  'hotel ticket': ['hotel tickets', 'tiketi ya matengenezo', 'tiketi za matengenezo'],
  inspection: ['collateral inspections', 'ripoti ya ukaguzi', 'ukaguzi wa dhamana'],
  'inspection check': ['inspection checks', 'ripoti ya ukaguzi', 'ukaguzi wa magari'],
  interview: ['recruiting interviews', 'ratiba ya usaili', 'usaili'],
  invoice: ['invoices', 'ankara', 'ankara'],
  item: ['items', 'bidhaa', 'bidhaa'],
  job: ['jobs', 'kazi', 'kazi'],
  label: ['labels', 'lebo', 'lebo'],
  'lead form response': ['lead form responses', 'fomu iliyojazwa', 'majibu ya fomu'],
  list: ['lists', 'orodha', 'orodha'],
  'litigation profile': ['litigation profiles', 'taarifa ya shauri', 'taarifa za mashauri'],
  'loan document': ['loan documents', 'hati ya mkopo', 'hati za mikopo'],
  login: ['logins', 'akaunti', 'akaunti'],
  'login email': ['login emails', 'barua pepe', 'barua pepe'],
  'maintenance schedule': ['maintenance schedules', 'ratiba ya matengenezo', 'ratiba za matengenezo'],
  'media item': ['media items', 'picha au video', 'picha na video'],
  'member list': ['member lists', 'orodha ya watu', 'orodha za watu'],
  metric: ['metrics', 'takwimu', 'takwimu'],
  mirror: ['hosting invoice mirrors', 'ankara', 'ankara za hosting'],
  miss: ['misses', 'rekodi', 'rekodi'],
  module: ['modules', 'moduli', 'moduli'],
  movement: ['stock movements', 'rekodi ya stoki', 'mabadiliko ya stoki'],
  notification: ['notifications', 'taarifa', 'taarifa'],
  offer: ['recruiting offers', 'ofa', 'ofa za ajira'],
  'omnichannel campaign': ['omnichannel campaigns', 'kampeni', 'kampeni za njia zote'],
  opportunity: ['opportunities', 'fursa', 'fursa za mauzo'],
  'opt-out': ['whatsapp opt-outs', 'rekodi ya kujiondoa', 'waliojiondoa WhatsApp'],
  order: ['orders', 'oda', 'oda'],
  'parts usage': ['parts usage', 'rekodi ya vipuri', 'vipuri vilivyotumika'],
  'password reset': ['password resets', 'nenosiri jipya', 'manenosiri mapya'],
  'payment option': ['payment options', 'njia ya malipo', 'njia za malipo'],
  'payout method': ['payout methods', 'njia ya kulipwa', 'njia za kulipwa'],
  picture: ['pictures', 'picha', 'picha'],
  pipeline: ['recruiting pipelines', 'orodha ya hatua', 'mifuatano ya ajira'],
  'played day': ['played days', 'siku', 'siku zilizochezwa'],
  presence: ['presences', 'hali', 'hali'],
  price: ['wholesale prices', 'bei', 'bei za jumla'],
  'priced item': ['boq', 'kazi yenye bei', 'BOQ'],
  'proceeding type': ['proceeding types', 'aina ya shauri', 'aina za mashauri'],
  product: ['products', 'bidhaa', 'bidhaa'],
  profile: ['profiles', 'taarifa', 'wasifu'],
  'profile entry': ['profile entries', 'taarifa', 'taarifa za wateja'],
  'published document': ['published documents', 'hati', 'hati zilizochapishwa'],
  'purchase invoice': ['purchase invoices', 'ankara ya manunuzi', 'ankara za manunuzi'],
  'purchase order': ['purchase orders', 'oda ya manunuzi', 'oda za manunuzi'],
  receipt: ['receipts', 'risiti', 'risiti'],
  'recruiting task': ['recruiting tasks', 'kazi ya uajiri', 'kazi za ajira'],
  'recurring schedule': ['recurring schedules', 'ratiba ya kujirudia', 'ratiba za kujirudia'],
  'referral fee': ['referral fees', 'ada ya uelekezaji', 'ada za uelekezaji'],
  refusal: ['refusals', 'rekodi', 'rekodi'],
  'rental damage map': ['rental damage maps', 'ramani ya uharibifu', 'ramani za uharibifu'],
  'rental deposit': ['rental deposits', 'amana ya ukodishaji', 'amana za kukodisha'],
  'rental extra': ['rental extras', 'nyongeza ya ukodishaji', 'huduma za ziada za kukodisha'],
  report: ['reports', 'ripoti', 'ripoti'],
  'report schedule': ['report schedules', 'ratiba ya ripoti', 'ratiba za ripoti'],
  'report use': ['report access', 'rekodi', 'ruhusa za ripoti'],
  resource: ['resources', 'rasilimali', 'rasilimali'],
  'return check': ['return checks', 'rekodi ya urejeshaji', 'ukaguzi wa kurudisha'],
  rule: ['rules', 'kanuni', 'kanuni'],
  run: ['rule runs', 'rekodi', 'rekodi'],
  'sales payment': ['sales payments', 'risiti ya malipo', 'malipo ya mauzo'],
  'savings account': ['savings accounts', 'akaunti ya akiba', 'akaunti za akiba'],
  scorecard: ['recruiting scorecards', 'kadi ya alama', 'kadi za alama za usaili'],
  'sent message': ['sent messages', 'barua pepe iliyotumwa', 'ujumbe uliotumwa'],
  service: ['services', 'huduma', 'huduma'],
  'service type': ['service types', 'aina ya huduma', 'aina za huduma'],
  'sign-in': ['sign-ins', 'hatua ya kuingia', 'miunganisho ya akaunti'],
  signature: ['signatures', 'sahihi', 'sahihi'],
  site: ['sites', 'tovuti', 'tovuti'],
  'site copy': ['site copies', 'nakala ya tovuti', 'maandishi ya tovuti'],
  snag: ['snags', 'kasoro', 'kasoro'],
  snapshot: ['snapshots', 'nakala', 'picha za takwimu'],
  task: ['tasks', 'kazi', 'kazi'],
  'task entry': ['task entries', 'rekodi ya kazi', 'kazi'],
  tenant: ['tenants', 'kampuni', 'kampuni'],
  'time entry': ['time entries', 'rekodi ya muda', 'muda uliorekodiwa'],
  'timeline item': ['timeline items', 'hatua ya shauri', 'matukio ya mashauri'],
  'timesheet entry': ['timesheets', 'rekodi ya muda wa kazi', 'saa za kazi'],
  token: ['tokens', 'ruhusa ya kuingia', 'ruhusa za kuingia'],
  'tool call': ['tool calls', 'hatua', 'hatua'],
  'tracking object': ['tracking objects', 'pixel', 'vifuatiliaji'],
  'trash entry': ['trash entries', 'rekodi', 'rekodi'],
  'trash item': ['trash', 'rekodi', 'tupio'],
  trip: ['trips', 'safari', 'safari'],
  'trust intent': ['trust intents', 'rekodi ya amana', 'fedha za amana za wateja'],
  'tyre record': ['tyre records', 'rekodi ya tairi', 'matairi'],
  'usage record': ['usage', 'rekodi ya matumizi', 'matumizi'],
  'vehicle defect': ['vehicle defects', 'kasoro ya gari', 'kasoro za magari'],
  'vehicle diagnostic': ['vehicle diagnostics', 'hitilafu ya injini', 'uchunguzi wa magari'],
  'vehicle position': ['vehicle positions', 'rekodi ya mahali gari lilipo', 'mahali magari yalipo'],
  visit: ['visits', 'ziara', 'ziara'],
  'work log entry': ['work log', 'rekodi ya kazi', 'kumbukumbu za kazi'],
  zone: ['land zones', 'kanda', 'maeneo ya ardhi'],
} as const satisfies Names;

/**
 * Nouns that take `haukupatikana` and `huu`: those whose `m-` turns into `mi-`, as `mkopo` and
 * `mikopo`, and those in `u-`, as `ujumbe`. The plurals are written out because no one rule gives
 * them: `ujumbe` stays as it is, while `ukurasa` becomes `kurasa`. Take care with names that
 * nearly meet: `payroll run` bears `runs`, whereas `run`, in `likeInvoice`, bears `rule runs`. A
 * table of `runs` is therefore `mishahara`, but one of `run` is `rekodi`.
 */
const likeLoan = {
  'benefit plan': ['benefit plans', 'mpango wa mafao', 'mipango ya mafao'],
  'billed month': ['billed months', 'mwezi', 'miezi iliyotozwa'],
  'brand brief': ['brand briefs', 'muhtasari wa chapa', 'maelezo ya chapa'],
  'budget line': ['budget lines', 'mstari wa bajeti', 'mistari ya bajeti'],
  checkout: ['checkouts', 'muamala', 'miamala'],
  'checkout session': ['checkout sessions', 'muamala', 'malipo ya mtandaoni'],
  'client ledger entry': ['client ledger entries', 'muamala wa leja', 'hesabu za wateja'],
  'compliance profile': ['compliance profiles', 'wasifu wa mteja', 'taarifa za uzingatiaji'],
  'conflict check': ['conflict checks', 'ukaguzi wa mgongano', 'ukaguzi wa mgongano'],
  connection: ['connections', 'muunganisho', 'miunganisho'],
  'consent code': ['consent codes', 'msimbo wa ridhaa', 'misimbo ya ridhaa'],
  contract: ['contracts', 'mkataba', 'mikataba'],
  'customs hs line': ['customs hs lines', 'mstari wa HS', 'mistari ya HS'],
  design: ['invite designs', 'muundo', 'miundo ya mialiko'],
  engagement: ['engagements', 'mkataba wa ada', 'mikataba ya ada'],
  'eod run': ['eod runs', 'ufungaji wa siku', 'kufunga siku'],
  'fuel tank txn': ['fuel tank txns', 'muamala wa tanki', 'mafuta ya matangi'],
  funnel: ['funnels', 'mfumo wa mauzo', 'mifumo ya mauzo'],
  geofence: ['geofences', 'mpaka wa eneo', 'mipaka ya maeneo'],
  'hotel rate plan': ['hotel rate plans', 'mpango wa bei', 'mipango ya bei'],
  'input issue': ['input issues', 'mgao wa pembejeo', 'pembejeo zilizotolewa'],
  'installment plan': ['installment plans', 'mpango wa malipo', 'mipango ya malipo'],
  intake: ['intakes', 'upokeaji wa mavuno', 'mazao yaliyopokelewa'],
  invitation: ['invitations', 'mwaliko', 'mialiko'],
  line: ['lines', 'mstari', 'mistari'],
  loan: ['loans', 'mkopo', 'mikopo'],
  message: ['messages', 'ujumbe', 'ujumbe'],
  page: ['pages', 'ukurasa', 'kurasa'],
  'payroll run': ['runs', 'mzunguko wa mishahara', 'mishahara'],
  plan: ['plans', 'mpango', 'mipango'],
  project: ['projects', 'mradi', 'miradi'],
  'proof of delivery': ['proofs of delivery', 'uthibitisho wa kufikisha', 'uthibitisho wa kufikisha'],
  referral: ['referrals', 'uelekezaji', 'uelekezaji'],
  'rental booking': ['rental bookings', 'ukodishaji', 'uhifadhi wa kukodisha'],
  'rental contract': ['rental contracts', 'mkataba wa ukodishaji', 'mikataba ya kukodisha'],
  'rental rate plan': ['rental rate plans', 'mpango wa bei', 'mipango ya bei'],
  'report style': ['report styles', 'mtindo wa ripoti', 'mitindo ya ripoti'],
  repossession: ['repossessions', 'urejeshaji wa gari', 'vyombo vinavyorejeshwa'],
  revaluation: ['collateral revaluations', 'uthamini mpya', 'uthamini wa dhamana'],
  'sales agreement': ['sales agreements', 'mkataba wa mauzo', 'mikataba ya mauzo'],
  'savings transaction': ['savings transactions', 'muamala wa akiba', 'miamala ya akiba'],
  'send key': ['whatsapp send keys', 'ujumbe', 'kumbukumbu za kutuma WhatsApp'],
  sending: ['sendings', 'utumaji', 'utumaji'],
  setting: ['settings', 'mpangilio', 'mipangilio'],
  'SMS message': ['SMS messages', 'ujumbe wa SMS', 'SMS'],
  survey: ['surveys', 'utafiti', 'tafiti'],
  thread: ['threads', 'mjadala', 'mijadala'],
  'tracked message': ['tracked messages', 'ujumbe', 'ujumbe unaofuatiliwa'],
  'WhatsApp message': ['WhatsApp messages', 'ujumbe wa WhatsApp', 'ujumbe wa WhatsApp'],
  wording: ['notification wordings', 'ujumbe', 'maneno ya taarifa'],
} as const satisfies Names;

/**
 * Nouns that take `halikupatikana` and `hili`, with a plural in `ma-`, as `gari` and `magari`.
 * Only the singular agrees in this way; a noun that is used in its `ma-` form even for one record
 * belongs in `likePayment`. The title of a table can be narrower than the name of its record:
 * `application` is plain `ombi` in a message, but its table is `maombi ya mikopo`. The key `order
 * request` bears the short name `requests`, so `request` alone is neither a noun for messages nor
 * a table that is found.
 */
const likeRequest = {
  ad: ['ads', 'tangazo', 'matangazo'],
  amendment: ['amendments', 'badiliko', 'marekebisho'],
  announcement: ['announcements', 'tangazo', 'matangazo ya kampuni'],
  application: ['applications', 'ombi', 'maombi ya mikopo'],
  assignment: ['assignments', 'jukumu', 'waliopangiwa'],
  attachment: ['attachments', 'faili', 'viambatisho'],
  branch: ['branches', 'tawi', 'matawi'],
  category: ['categories', 'kundi', 'makundi'],
  change: ['changes', 'badiliko', 'mabadiliko'],
  claim: ['claims', 'dai', 'madai'],
  complaint: ['complaints', 'lalamiko', 'malalamiko'],
  'connection request': ['connection requests', 'ombi la kuunganisha', 'maombi ya kuunganisha'],
  'contact group': ['contact groups', 'kundi la anwani', 'makundi ya anwani'],
  conversation: ['conversations', 'gumzo', 'magumzo'],
  'customs declaration': ['customs declarations', 'tamko la forodha', 'matamko ya forodha'],
  'document request': ['document requests', 'ombi la hati', 'maombi ya hati'],
  'driver event': ['driver events', 'tukio la dereva', 'matukio ya madereva'],
  event: ['events', 'tukio', 'matukio'],
  'expense claim': ['expense claims', 'dai la matumizi', 'madai ya matumizi'],
  'expense group': ['expense groups', 'kundi la matumizi', 'makundi ya matumizi'],
  export: ['exports', 'faili', 'mafaili'],
  file: ['files', 'faili', 'mafaili'],
  'fleet incident': ['fleet incidents', 'tukio la gari', 'ajali na matukio'],
  'fuel tank': ['fuel tanks', 'tanki la mafuta', 'matangi ya mafuta'],
  goal: ['goals', 'lengo', 'malengo'],
  'hotel complaint': ['hotel complaints', 'lalamiko', 'malalamiko'],
  'insurance claim': ['insurance claims', 'dai la bima', 'madai ya bima'],
  'journal entry': ['journal entries', 'ingizo la jarida', 'maingizo ya jarida'],
  'leave request': ['leave requests', 'ombi la likizo', 'maombi ya likizo'],
  location: ['locations', 'eneo', 'maeneo'],
  mailbox: ['mailboxes', 'sanduku la barua', 'masanduku ya barua'],
  matter: ['matters', 'shauri', 'mashauri'],
  'order request': ['requests', 'ombi la oda', 'maombi'],
  'party role': ['party roles', 'jukumu', 'nafasi za wahusika'],
  password: ['passwords', 'nenosiri', 'manenosiri'],
  post: ['posts', 'chapisho', 'machapisho'],
  recommendation: ['recommendations', 'pendekezo', 'mapendekezo'],
  'release file': ['release files', 'faili', 'mafaili'],
  'role assignment': ['role assignments', 'jukumu', 'majukumu ya watu'],
  'sales vehicle': ['sales vehicles', 'gari la kuuza', 'magari ya kuuza'],
  'saved password': ['saved passwords', 'nenosiri', 'manenosiri'],
  'shipping zone': ['shipping zones', 'eneo la kufikisha', 'maeneo ya usafirishaji'],
  shop: ['shops', 'duka', 'maduka'],
  store: ['stores', 'duka', 'maduka'],
  'top-up request': ['sms top-up requests', 'ombi la salio', 'maombi ya salio la SMS'],
  variation: ['variations', 'badiliko', 'mabadiliko ya kazi'],
  vehicle: ['vehicles', 'gari', 'magari'],
  warehouse: ['warehouses', 'ghala', 'maghala'],
  'work order': ['work orders', 'agizo la kazi', 'maagizo ya kazi'],
} as const satisfies Names;

/**
 * Nouns that take `hakikupatikana` and `hiki`: `ki-` with a plural in `vi-`, or `ch-` with one in
 * `vy-`, as `chumba` and `vyumba`. The third name may even be of another class, as `miunganisho`
 * for `link`, whose singular is `kiungo`. That disturbs no agreement, because no verb or pronoun
 * is ever joined to the third name here.
 */
const likeGroup = {
  'broker credential': ['broker credentials', 'kitambulisho cha wakala', 'leseni za wakala wa forodha'],
  'cargo permit': ['cargo permits', 'kibali cha mzigo', 'vibali vya mizigo'],
  'clearing package': ['clearing packages', 'kifurushi cha ugomboaji', 'vifurushi vya ugomboaji'],
  code: ['codes', 'kiungo', 'viungo'],
  cursor: ['cursors', 'kiashiria', 'viashiria'],
  device: ['devices', 'kifaa', 'vifaa'],
  domain: ['domains', 'kikoa', 'vikoa'],
  'document template': ['document templates', 'kiolezo cha hati', 'violezo vya hati'],
  'ethical wall': ['ethical walls', 'kizuizi cha taarifa', 'vizuizi vya taarifa'],
  group: ['groups', 'kikundi', 'vikundi'],
  'hotel room': ['hotel rooms', 'chumba', 'vyumba'],
  'job title': ['job titles', 'cheo', 'vyeo'],
  link: ['links', 'kiungo', 'miunganisho'],
  package: ['packages', 'kifurushi', 'vifurushi'],
  'party link': ['party links', 'kiungo cha mhusika', 'wahusika wa mashauri'],
  'payment link': ['payment links', 'kiungo cha malipo', 'viungo vya malipo'],
  reminder: ['reminders', 'kikumbusho', 'vikumbusho'],
  'rental kyc document': ['rental kyc documents', 'kitambulisho', 'vitambulisho vya wakodishaji'],
  'task link': ['task links', 'kiungo cha kazi', 'miunganisho ya kazi'],
  template: ['templates', 'kiolezo', 'violezo'],
  visa: ['recruiting visas', 'kibali cha kazi', 'vibali vya kazi'],
  'worker group': ['worker groups', 'kikundi cha vibarua', 'vikundi vya wafanyakazi'],
} as const satisfies Names;

/**
 * Nouns that Swahili uses in the `ma-` form even for a single record, which is why one `payment`
 * takes a plural verb: `Malipo hayakupatikana.` The second and third names are therefore often
 * equal, and a longer title sets tables apart: `payment` and `settlement` are both `malipo` in a
 * message, but the table of the latter is `malipo ya wakulima`.
 */
const likePayment = {
  advance: ['advances', 'malipo ya awali', 'malipo ya awali'],
  comment: ['comments', 'maoni', 'maoni'],
  'debt payment': ['debt payments', 'malipo ya deni', 'malipo ya madeni'],
  'deleted payment': ['payment trash', 'malipo', 'malipo yaliyofutwa'],
  enrolment: ['benefit enrolments', 'mafao', 'waliojiunga na mafao'],
  expense: ['expenses', 'matumizi', 'matumizi'],
  maintenance: ['maintenances', 'matengenezo', 'matengenezo'],
  payment: ['payments', 'malipo', 'malipo'],
  review: ['reviews', 'maoni', 'maoni ya wateja'],
  sale: ['sales', 'mauzo', 'mauzo'],
  session: ['sessions', 'mazungumzo', 'mazungumzo'],
  settlement: ['settlements', 'malipo', 'malipo ya wakulima'],
} as const satisfies Names;

/** The tables whose records a message calls by a plainer name, such as a setting. */
const OTHER_TABLES = {
  'audit logs': 'kumbukumbu za ukaguzi',
  'bulk campaign': 'kampeni za SMS',
  'bulk contact': 'anwani za SMS',
  'bulk group': 'makundi ya SMS',
  'bulk sending': 'utumaji wa SMS',
  'bulk settings': 'mipangilio ya SMS',
  'bulk template': 'violezo vya SMS',
  'card photo': 'picha za kadi',
  'card settings': 'mipangilio ya kadi',
  'card sms all': 'SMS za kadi',
  'catalog settings': 'mipangilio ya bidhaa',
  'channel groups': 'makundi ya chaneli',
  'client bills': 'bili za wateja',
  'coffee settings': 'mipangilio ya kahawa',
  counters: 'namba za mfuatano',
  'crushing settings': 'mipangilio ya machimbo',
  'desk settings': 'mipangilio ya kaunta',
  'farm records': 'rekodi za mashamba',
  'fiscal receipts': 'risiti za TRA',
  'generated reports': 'ripoti zilizotengenezwa',
  'group members': 'wanakikundi',
  'inbox assignments': 'ujumbe uliopangiwa watu',
  'inbox items': 'ujumbe ulioingia',
  'instalment contracts': 'mikataba ya malipo kwa awamu',
  'instalment plans': 'mipango ya malipo kwa awamu',
  'instalment receipts': 'risiti za malipo kwa awamu',
  'instalment settings': 'mipangilio ya malipo kwa awamu',
  'ledger accounts': 'orodha ya akaunti',
  'media files': 'picha na video',
  media: 'picha na mafaili',
  'member mailboxes': 'barua pepe za wafanyakazi',
  'notification switches': 'mipangilio ya arifa',
  'notification templates': 'violezo vya taarifa',
  pickup: 'kuchukua dukani',
  'piece rate jobs': 'kazi za vipande',
  'portal checkouts': 'malipo ya portal',
  'project events': 'matukio ya miradi',
  'project settings': 'mipangilio ya miradi',
  'project tasks': 'kazi za miradi',
  'recruiting activity': 'shughuli za ajira',
  'recruiting requisitions': 'nafasi za kazi',
  'report wordings': 'maneno ya ripoti',
  roles: 'majukumu',
  'sending domains': 'vikoa vya barua pepe',
  'sms campaigns': 'kampeni za SMS',
  'sms jobs': 'kazi za SMS',
  'sms templates': 'violezo vya SMS',
  'statutory defaults': 'viwango vya kisheria',
  'transaction lock': 'kufunga vitabu',
  uploads: 'mafaili yaliyopakiwa',
  'weekly settlements': 'malipo ya wiki',
  'whatsapp campaigns': 'kampeni za WhatsApp',
  'whatsapp template drafts': 'rasimu za violezo vya WhatsApp',
  'whatsapp templates': 'violezo vya WhatsApp',
} as const;

/**
 * A noun may stand in one list only. If two lists held it, the later spread would supply the
 * names, while `CLASSES.find` would still take the verb of the earlier list, and the sentence
 * would no longer agree. The order of the spreads is also the order in which `tableInSwahili`
 * searches, so the first entry wins where two share an English name. There is no annotation with
 * `Names` on purpose of typing: its keys are plain strings, so `Noun` would then accept any text
 * instead of the listed words.
 */
export const RECORD_NAMES = {
  ...likePerson,
  ...likeInvoice,
  ...likeLoan,
  ...likeRequest,
  ...likeGroup,
  ...likePayment,
};

/** What a message calls one record, in English. */
export type Noun = keyof typeof RECORD_NAMES;

/**
 * The text must be a key exactly as written, unlike the looser match of `tableInSwahili`: `loan`
 * passes, but `loans` and `sms message` do not, as the keys are `loan` and `SMS message`.
 * `Object.hasOwn` leaves out what objects inherit; with `in`, a text such as `toString` would pass
 * and then have no names to read.
 */
export const isNoun = (text: string): text is Noun => Object.hasOwn(RECORD_NAMES, text);

/**
 * Splits at the first `Old`, puts `New` in its place and goes on with the rest until no `Old` is
 * left. With a space and a dash, `hotel rate plan` gives `hotel-` and the rest `rate plan`, which
 * gives `rate-plan`, so the result is `hotel-rate-plan`. A text without `Old` comes back
 * unchanged. Given a union, the type works on its members one by one, which `Dashed` relies on.
 */
type Replaced<
  Text extends string,
  Old extends string,
  New extends string,
> = Text extends `${infer Start}${Old}${infer End}` ? `${Start}${New}${Replaced<End, Old, New>}` : Text;

/** `replaceAll` for a text that the compiler follows: `rate plan` gives `rate-plan`. */
export function replaced<Text extends string, Old extends string, New extends string>(
  text: Text,
  old: Old,
  by: New,
): Replaced<Text, Old, New>;
/**
 * Callers see only the typed signature above, not this one. The compiler doesn't prove that the
 * two agree on the resulting text, so `Replaced` and this body have to be changed together: both
 * replace each occurrence, not just the first.
 */
export function replaced(text: string, old: string, by: string): string {
  return text.replaceAll(old, by);
}

/**
 * Joins the singular keys, the English table names and the keys of `OTHER_TABLES`, with dashes for
 * spaces. From `fuel tank` come `fuel-tank` and `fuel-tanks`, and from the other tables comes
 * `coffee-settings`. Capitals survive this step, as in `SMS-messages`; `TableWords` adds the
 * lower-case form beside it. A table with a new name fits these types only once its words are in
 * one of the lists.
 */
type Dashed = Replaced<Noun | (typeof RECORD_NAMES)[Noun][0] | keyof typeof OTHER_TABLES, ' ', '-'>;

/** The name of a table without its module, as `rate-plans`. */
export type TableWords = Dashed | Lowercase<Dashed>;

/** How the tables of a module begin. */
type Module =
  | 'accounting'
  | 'ads'
  | 'ai-agent'
  | 'ai-cpa'
  | 'attorneys'
  | 'crm'
  | 'ecommerce'
  | 'farming'
  | 'filing-pro'
  | 'hr'
  | 'hr-payroll'
  | 'inventory'
  | 'mail'
  | 'manufacturing'
  | 'mf'
  | 'payments'
  | 'pos'
  | 'procurement'
  | 'social'
  | 'solvane'
  | 'tarvolt'
  | 'teamwork'
  | 'tenant';

/** The name of a table that a backup can list in both languages. */
export type TableName = TableWords | `${Module}-${TableWords}`;

/**
 * Brings the spellings of a name to one form, so that `SMS messages`, `sms-messages` and `sms
 * messages` are equal. It must be applied to both sides of a comparison: `whatsapp opt-outs` keeps
 * a dash in its entry, and only `plain` makes it match `whatsapp opt outs`.
 */
const plain = (name: string) => name.toLowerCase().replaceAll('-', ' ');

/** "mikopo" for a table of "loans". */
export function tableInSwahili(words: string): string | undefined {
  // The whole name is compared, never a part of it. The prefix of a module isn't taken off here,
  // so the caller has to pass the name without it: `employees` gives `wafanyakazi`, but
  // `hr-employees` becomes `hr employees` and gives undefined.
  const sought = plain(words);
  // Each entry is a key with its three names, of which only the key and the English table name are
  // compared. So `matter` is found by its key and `journal entries` by its first name, and a table
  // may bear either. The search stops at the first match, in the order of the lists in
  // `RECORD_NAMES`.
  const named = Object.entries(RECORD_NAMES).find(([one, [several]]) =>
    [one, several].some((name) => plain(name) === sought),
  );
  // In `named`, index 1 holds the three names, and index 2 of those is the Swahili plural.
  // `OTHER_TABLES` is asked only when no record matched, so an entry there can't override one of
  // the lists. Its keys are compared as they stand, without `plain`, and must therefore be written
  // in lower case with spaces; a key with a dash or a capital would never be found. When neither
  // holds the name, the result is undefined, as for `loan repayments`, and the caller has to allow
  // for that.
  return named?.[1][2] ?? Object.entries(OTHER_TABLES).find(([name]) => name === sought)?.[1];
}

/**
 * Pairs each list with the words that agree with a singular noun of its class: the verb for "was
 * not found" and the word for "this". The match is by list, so moving a noun to another list
 * changes both words at once. A new list needs a row here as well as a spread in `RECORD_NAMES`;
 * the compiler asks for neither.
 */
const CLASSES: [names: Names, wasNotFound: string, self: string][] = [
  [likePerson, 'hakupatikana', 'huyu'],
  [likeInvoice, 'haikupatikana', 'hii'],
  [likeLoan, 'haukupatikana', 'huu'],
  [likeRequest, 'halikupatikana', 'hili'],
  [likeGroup, 'hakikupatikana', 'hiki'],
  [likePayment, 'hayakupatikana', 'haya'],
];

/**
 * Gathers what both kinds of message need about a noun, so that the verb and the pronoun come from
 * the same row and can't disagree in class.
 */
function swahiliOf(noun: Noun) {
  // The first list with this key settles the class, for example `likeGroup` for `hotel room`,
  // which gives `hakikupatikana` and `hiki`. The empty array only keeps the destructuring from
  // throwing when no list has the noun: both words would then be undefined and would be printed as
  // such in the sentence. This can't happen while the lists here are the ones that `RECORD_NAMES`
  // spreads.
  const [, wasNotFound, self] = CLASSES.find(([names]) => noun in names) ?? [];
  // Index 1 is the singular, the form for which the words in `CLASSES` are chosen. The plural at
  // index 2 would need other agreement.
  return { name: RECORD_NAMES[noun][1], wasNotFound, self };
}

/**
 * Gives a full sentence in each language, English first. For `loan` they are "The loan was not
 * found." and "Mkopo haukupatikana."
 */
export function notFound(noun: Noun): Words {
  const { name, wasNotFound } = swahiliOf(noun);
  // The English noun follows "The" and keeps the spelling of its key, but the Swahili name opens
  // its sentence, since Swahili has no article, and so needs the capital.
  return [`The ${noun} was not found.`, `${capitalise(name)} ${wasNotFound}.`];
}

/** "this loan", "mkopo huu". */
export function thisOne(noun: Noun): Words {
  // Takes the same route as `notFound`, but picks the pronoun instead of the verb.
  const { name, self } = swahiliOf(noun);
  // These are parts of a sentence, so they get neither a capital nor a full stop. The pronoun
  // follows the whole Swahili name, even a phrase: `purchase order` gives `oda ya manunuzi hii`.
  return [`this ${noun}`, `${name} ${self}`];
}
