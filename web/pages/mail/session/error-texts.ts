import { lang } from '#core/language.ts';
import type { Failure } from '#core/requests/request.ts';
import { shownReason } from './mail-call.ts';

type Wording = [english: string, swahili: string];

const SESSION_OVER: Wording = [
  'Your session has ended. Please sign in again.',
  'Muda wako umeisha. Tafadhali ingia tena.',
];
const OFFLINE: Wording = [
  'The mail service could not be reached. Check your connection.',
  'Huduma ya barua haipatikani. Angalia mtandao wako.',
];
const TOO_FAST: Wording = [
  'Too many requests. Please wait a few minutes.',
  'Maombi ni mengi mno. Tafadhali subiri dakika chache.',
];
const GENERAL: Wording = ['Something went wrong. Please try again.', 'Hitilafu imetokea. Jaribu tena.'];

const TEXTS = new Map<string, Wording>(
  Object.entries({
    unauthorized: SESSION_OVER,
    session_expired: SESSION_OVER,
    network_error: OFFLINE,
    unreadable_response: OFFLINE,
    rate_limited: TOO_FAST,
    rate_limit_exceeded: TOO_FAST,
    too_many_requests: TOO_FAST,
    too_many_attempts: TOO_FAST,
    invalid_request: ['Some of what you entered is not valid.', 'Baadhi ya taarifa ulizoweka si sahihi.'],
    invalid_email: ['Enter a valid email address.', 'Weka anwani sahihi ya barua pepe.'],
    invalid_credentials: ['The address or the password is wrong.', 'Anwani au nenosiri si sahihi.'],
    invalid_code: ['The code is wrong or has expired.', 'Msimbo si sahihi au muda wake umeisha.'],
    account_not_found: ['No account has this address.', 'Hakuna akaunti yenye anwani hii.'],
    sender_name_required: ['Enter the name that people should see.', 'Weka jina ambalo watu wataliona.'],
    forbidden: ['You do not have permission to do this.', 'Huna ruhusa ya kufanya hili.'],
    admin_only: ['Only the administrator may do this.', 'Ni msimamizi pekee anayeweza kufanya hivi.'],
    mailbox_password_required: [
      'This mailbox needs its password before it can open.',
      'Sanduku hili linahitaji nenosiri lake ili lifunguke.',
    ],
    mailbox_login_failed: [
      'The mail server refused the password of this mailbox.',
      'Seva ya barua imekataa nenosiri la sanduku hili.',
    ],
    mailbox_stowed: ['This mailbox is disconnected.', 'Sanduku hili limetenganishwa.'],
    mailbox_not_found: ['This mailbox is not one of yours.', 'Sanduku hili si miongoni mwa masanduku yako.'],
    mailbox_exists: ['This address is taken already.', 'Anwani hii tayari inatumika.'],
    mailbox_is_hosted: [
      'This mailbox is hosted with us. Ask its administrator for access.',
      'Sanduku hili linahifadhiwa kwetu. Muombe msimamizi wake ruhusa.',
    ],
    mailbox_not_hosted: [
      'Change this password with the account’s own provider.',
      'Badilisha nenosiri hili kwa mtoa huduma wa akaunti hiyo.',
    ],
    service_not_found: ['The hosting service was not found.', 'Huduma ya hosting haikupatikana.'],
    service_suspended: ['The hosting service is suspended.', 'Huduma ya hosting imesimamishwa.'],
    invalid_local_part: [
      'Use letters, digits, dots and dashes before the @.',
      'Tumia herufi, tarakimu, nukta na vistari kabla ya @.',
    ],
    invalid_domain: ['Choose a domain of this service.', 'Chagua kikoa cha huduma hii.'],
    weak_password: ['Use a password of at least 8 characters.', 'Tumia nenosiri la angalau herufi 8.'],
    teammate_not_found: [
      'The teammate needs a mailbox of their own to sign in with.',
      'Mwenzako anahitaji sanduku lake la kuingilia.',
    ],
    external_login_failed: [
      'The provider refused this address and password.',
      'Mtoa huduma amekataa anwani na nenosiri hili.',
    ],
    imap_connect_failed: [
      'The mail server did not answer. Check its name and port.',
      'Seva ya barua haikujibu. Angalia jina na mlango wake.',
    ],
    sandbox_only: [
      'This sandbox connects only addresses and servers that end in .test.',
      'Mazingira haya ya majaribio yanaunganisha anwani na seva zinazoishia .test pekee.',
    ],
    folder_exists: ['A folder of this name exists already.', 'Folda yenye jina hili tayari ipo.'],
    folder_not_found: ['This folder no longer exists.', 'Folda hii haipo tena.'],
    invalid_folder_name: [
      'Use a short name without dots, slashes or quotes.',
      'Tumia jina fupi lisilo na nukta, mikwaju wala alama za kunukuu.',
    ],
    message_not_found: ['This message has been moved or deleted.', 'Ujumbe huu umehamishwa au umefutwa.'],
    sso_no_redirect: ['The hosting panel could not be opened.', 'Paneli ya hosting imeshindwa kufunguka.'],
    attachment_failed: ['The attachment could not be opened.', 'Kiambatisho kimeshindwa kufunguka.'],
    recipient_required: ['Add at least one recipient.', 'Weka angalau mpokeaji mmoja.'],
    invalid_recipient: ['One of the addresses is not valid.', 'Mojawapo ya anwani si sahihi.'],
    too_many_recipients: ['This message has too many recipients.', 'Ujumbe huu una wapokeaji wengi mno.'],
    attachments_too_large: ['The attachments are too many or too large.', 'Viambatisho ni vingi au vikubwa mno.'],
    payload_too_large: ['This message is too large to send.', 'Ujumbe huu ni mkubwa mno kutumwa.'],
    draft_kept_here: [
      'The draft could not be stored. It is kept only while this page stays open.',
      'Rasimu imeshindwa kuhifadhiwa. Itabaki tu ukurasa huu ukiwa wazi.',
    ],
    old_draft_kept: [
      'That is done, but the earlier copy could not be removed from Drafts.',
      'Imekamilika, ila nakala ya awali haikuweza kuondolewa kwenye Rasimu.',
    ],
    signatures_unread: ['Your signatures could not be loaded.', 'Sahihi zako zimeshindwa kupakiwa.'],
    signature_empty: ['The signature is empty.', 'Sahihi haina kitu.'],
    signature_not_found: ['This signature has been deleted.', 'Sahihi hii imefutwa.'],
    invalid_signature_image: ['Use a PNG, JPEG, GIF or WebP picture.', 'Tumia picha ya PNG, JPEG, GIF au WebP.'],
    copy_failed: ['Could not copy to the clipboard.', 'Imeshindwa kunakili.'],
    invalid_avatar_type: ['Use a PNG or JPEG picture.', 'Tumia picha ya PNG au JPEG.'],
    avatar_too_large: [
      'This picture is too large. Use one under 4 MB.',
      'Picha hii ni kubwa mno. Tumia iliyo chini ya MB 4.',
    ],
    avatar_failed: ['The picture could not be saved.', 'Picha imeshindwa kuhifadhiwa.'],
  } satisfies Record<string, Wording>),
);

export function friendlyError(failure: Failure | string): string {
  const code = typeof failure === 'string' ? failure : shownReason(failure);
  return /\s/.test(code) ? code : lang(...(TEXTS.get(code) ?? GENERAL));
}
