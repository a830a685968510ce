/*
 * Holds sample findings whose texts are either one string or one string per language, and turns
 * them into review items in a single language. Each finding also carries a predicate that tells
 * whether a review action settles it; the predicate stays on this side and never reaches the
 * review item. The place of a finding comes from spreading what planPlaces returns for a key, and
 * spreading undefined adds no properties, so a wrong key leaves the place out without an error.
 */
import type { ReviewAction, ReviewItem } from '../../../src/core/contracts/projectImports.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { planPlaces } from './samplePlan.ts';

/** A finding in the plan of Erlenhof, before any decision about it. */
export type Finding = Omit<ReviewItem, 'category' | 'proposedValue' | 'reason'> & {
  /**
   * These three are omitted from ReviewItem above and declared anew, because an intersection with
   * the original properties could only narrow their types, not widen them to Text.
   */
  readonly category: Text;
  readonly proposedValue?: Text;
  readonly reason: Text;
  /** Whether an action resolves the finding, in whatever way. */
  readonly isCorrectedBy: (action: ReviewAction) => boolean;
};

type Text = string | Readonly<Record<IssueLanguage, string>>;

const cables = { de: 'Kabel', ru: 'Кабели' };
/**
 * Shared by the findings that start as ACCEPTED or RESOLVED, so that no action counts as their
 * correction.
 */
const isNeverCorrected = () => false;

export const planFindings: readonly Finding[] = [
  {
    id: 'evs-of-reserve',
    level: 'RED',
    status: 'OPEN',
    category: 'EVS',
    code: 'PDF_EVS_REFERENCE_CONFLICT',
    objectLabel: 'HK 71',
    originalValue: 'EVS 15',
    proposedValue: { de: 'Reserve mit Referenz-EVS 15', ru: 'Резерв со справочным EVS 15' },
    reason: {
      de: 'Der Plan nennt für diese Reserve die EVS 15. Der PoP hat nur die EVS 1 und 2.',
      ru: 'В плане для этого резерва указан EVS 15. В PoP есть только EVS 1 и 2.',
    },
    canAcceptWarning: false,
    ...planPlaces.get('splice:9'),
    details: {
      tubeNumber: 8,
      cableDesignation: 'HK 71',
      suggestedResolution: { referenceEvsNumber: 15 },
    },
    // All three conditions must hold: the same action for HK 71 with tube 7 returns false. The
    // cable and the tube repeat the values in `details`, so change them together.
    isCorrectedBy: (action) =>
      action.type === 'RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE' &&
      action.cableDesignation === 'HK 71' &&
      action.tubeNumber === 8,
  },
  {
    id: 'colour-of-duct',
    level: 'RED',
    status: 'OPEN',
    category: cables,
    code: 'PDF_CABLE_COLOR_MISMATCH',
    objectLabel: 'VK 711',
    originalValue: 'gelb',
    proposedValue: 'grün',
    reason: {
      de: 'Das Rohr ist gelb gezeichnet und als grün beschriftet.',
      ru: 'Трубка нарисована жёлтой, а подписана как зелёная.',
    },
    canAcceptWarning: false,
    ...planPlaces.get('cable:K-4'),
    details: { textColor: 'GREEN' },
    // The colour in the action isn't compared, so the finding counts as corrected even if another
    // colour than the proposed one is chosen.
    isCorrectedBy: (action) => action.type === 'UPDATE_CABLE_COLOR' && action.cableDesignation === 'VK 711',
  },
  {
    id: 'address-of-schacht',
    level: 'YELLOW',
    status: 'OPEN',
    category: { de: 'Adressen', ru: 'Адреса' },
    code: 'PDF_ADDRESS_SPELLING_ANOMALY',
    objectLabel: 'S-702',
    originalValue: 'Erlenwge 21',
    proposedValue: 'Erlenweg 21',
    reason: {
      de: 'Alle anderen Adressen dieser Straße schreiben sie „Erlenweg“.',
      ru: 'Во всех остальных адресах эта улица пишется «Erlenweg».',
    },
    canAcceptWarning: true,
    ...planPlaces.get('schacht:S-2'),
    isCorrectedBy: (action) => action.type === 'UPDATE_SCHACHT_ADDRESS' && action.schachtNumber === 'S-702',
  },
  {
    id: 'bundles-of-kvz',
    level: 'YELLOW',
    status: 'OPEN',
    category: 'KVz',
    code: 'PDF_KVZ_HEADER_BUNDLE_COUNT_MISMATCH',
    objectLabel: 'KVz 711',
    originalValue: '3',
    proposedValue: '2',
    reason: {
      de: 'Die Überschrift nennt 3 aktive Module, gespleißt werden 2.',
      ru: 'В заголовке указано 3 активных модуля, а свариваются 2.',
    },
    canAcceptWarning: true,
    ...planPlaces.get('kvzHeader:KVz-1'),
    details: { actualActiveBundles: 2 },
    // Compares the label "KVz 711", not the "KVz-1" that is part of the key for the place.
    isCorrectedBy: (action) => action.type === 'UPDATE_KVZ_ACTIVE_BUNDLES' && action.kvzNumber === 'KVz 711',
  },
  {
    id: 'length-of-cable',
    level: 'YELLOW',
    status: 'ACCEPTED',
    category: cables,
    code: 'PDF_CABLE_LENGTH_ROUNDED',
    objectLabel: 'HK 72',
    originalValue: '240 m',
    reason: {
      de: 'Die Länge ist auf volle 10 m gerundet.',
      ru: 'Длина округлена до 10 м.',
    },
    canAcceptWarning: false,
    ...planPlaces.get('cable:K-2'),
    isCorrectedBy: isNeverCorrected,
  },
  {
    id: 'label-of-muffe',
    level: 'RED',
    status: 'RESOLVED',
    category: { de: 'Muffen', ru: 'Муфты' },
    code: 'PDF_MUFFE_LABEL_REPEATED',
    objectLabel: 'M3',
    reason: {
      de: 'Die Muffe steht auf zwei Seiten. Beide meinen denselben Schacht.',
      ru: 'Муфта указана на двух страницах. Обе относятся к одному и тому же колодцу.',
    },
    canAcceptWarning: false,
    ...planPlaces.get('muffe:M-3'),
    isCorrectedBy: isNeverCorrected,
  },
];

/**
 * Destructuring takes the predicate out of `finding`, so the result holds no function. Without a
 * proposed value, the spread of `false` adds no property at all, rather than one that is
 * undefined.
 */
export function writeFinding(
  { isCorrectedBy: _, category, proposedValue, reason, ...finding }: Finding,
  language: IssueLanguage,
): ReviewItem {
  // A plain string serves both languages: "EVS" stays "EVS", while `cables` becomes "Kabel" for
  // "de".
  const write = (text: Text) => (typeof text === 'string' ? text : text[language]);
  return {
    ...finding,
    category: write(category),
    reason: write(reason),
    ...(proposedValue !== undefined && { proposedValue: write(proposedValue) }),
  };
}
