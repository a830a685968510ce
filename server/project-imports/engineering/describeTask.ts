/*
 * Chooses the texts for a task of the review, mostly as keys of the translation catalogue with the
 * values to fill in. describeTask gathers the affected cable, its tubes and the first message into
 * Facts, and passes them to the entry in wordings for the task's type. That entry returns a
 * Wording, from which describeTask forms the keys and decides whether a cause is shown. Tasks that
 * the catalogue has no text for bring a complete sentence instead.
 */
import type { EngineeringGroup } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportCable, ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { writeSentence } from '../../records/writeSentence.ts';
import { headerMismatchOf, needsConfirmation, placesOf, type TaskType } from '../findings.ts';
import { findTubes } from '../findTubes.ts';
import { listNumbers } from '../listNumbers.ts';
import type { Survey } from '../Survey.ts';
import { type IssueLanguage, withoutPlace, writePlace } from '../writeIssue.ts';
import type { CableAtPop } from './describeEvs.ts';
import { readRoute } from './findFormerRoutes.ts';
import { tubeWordOf } from './findLooseTubes.ts';
import type { Task } from './listTasks.ts';
import { nameKind } from './nameKind.ts';

type Values = EngineeringGroup['titleParams'];
type TaskTexts = Pick<
  EngineeringGroup,
  'titleKey' | 'titleParams' | 'descriptionKey' | 'descriptionParams' | 'cause' | 'causeKey' | 'causeParams'
>;

/** Everything that the texts of a task are made of. */
interface Facts {
  readonly survey: Survey;
  readonly language: IssueLanguage;
  readonly task: Task;
  /**
   * The message of the first issue, or an empty text if the task has none.
   */
  readonly message: string;
  /** The cable that the task is about, with the affected tubes. */
  readonly cable: ImportCable | undefined;
  readonly tubes: readonly number[];
  /**
   * Undefined if the task's cable isn't among those at the POP; the EVS texts then use a dash and
   * one needed unit.
   */
  readonly cableAtPop: CableAtPop | undefined;
}

/**
 * What a task type contributes to its texts. The suffixes Title, Desc and Cause are added to the
 * stems later, so a stem must match the catalogue without them.
 */
interface Wording {
  /** Start of the keys in the catalogue of translations. */
  readonly stem: string;
  readonly title: Values;
  readonly description: Values;
  readonly descriptionStem?: string;
  /** Values for the cause, if the catalogue has a separate text for it. */
  readonly cause?: Values;
  /** Whether the description already contains the issue's message. */
  readonly isTold?: true;
  /** A complete text, if the catalogue has none. */
  readonly text?: string;
}

/**
 * The record is keyed by TaskType, so the compiler demands an entry for each type. Entries may
 * name functions declared further down, because function declarations are hoisted.
 */
const wordings: Readonly<Record<TaskType, (facts: Facts) => Wording>> = {
  MULTIPLE_POPS: ({ survey }) => {
    return { stem: 'multiPop', title: { count: survey.model.pops.length }, description: {} };
  },
  POP_UNDEFINED: (facts) => {
    const { survey, task } = facts;
    // If addresses are all that is missing, the POP is there, and the text for a missing address
    // fits better. This calls the other entry with the same facts.
    if (task.issues.every(({ code }) => code === 'ADDRESS_MISSING')) return wordings.ADDRESS_MISSING(facts);
    // Cables that start at a POP are the ones affected. The splices counted below are those fed by
    // these cables, whereas the EVS count covers the whole project.
    const trunks = survey.model.cables.filter(({ endA }) => endA.kind === 'POP');
    const keys = new Set(trunks.map(({ key }) => key));
    const splices = survey.model.muffePlans.flatMap(({ assignments }) => assignments);
    const cable = listNames(trunks.map(({ cableDesignation }) => cableDesignation));
    return {
      stem: 'missingPop',
      title: { cable },
      description: {
        cable,
        toLabel: listNames(trunks.map(({ endB }) => survey.labelOf(endB))),
        splices: splices.filter(({ sourceCableKey }) => keys.has(sourceCableKey)).length,
        evs: survey.evsUses.filter(({ isSpliced }) => isSpliced).length,
      },
    };
  },
  CABLE_ENDPOINT_MISSING: (facts) => describeRoute('cableEndpointMissing', facts),
  CABLE_INCOMPATIBLE: (facts) => describeRoute('cableIncompatible', facts),
  CABLE_ATTRIBUTE: ({ task }) => ({
    stem: 'cableAttribute',
    title: { cable: task.subject.label },
    description: { reason: task.issues.map(({ message }) => message).join(' ') },
    isTold: true,
  }),
  CABLE_REVIEW: describeGeneric,
  CABLE_HK_BD_CAPACITY_EXCEEDED: ({ cable, tubes, task }) => {
    const size = sizeOf(cable);
    const values = { cable: task.subject.label, rezizCount: size.rezizCount, tubeCount: size.tubeCount };
    // The suggestion must hold the highest tube in use as well as the stated number: with 12 tubes
    // stated, tubes 13 and 14 in use and 12 fibres each, it is 14 × 12 = 168. If the cable is
    // unknown, 12 fibres per tube are assumed.
    const suggestedRezizCount = Math.max(size.tubeCount, ...tubes) * (cable?.fibersPerTube ?? 12);
    return {
      stem: 'cableCapacity',
      title: values,
      description: { ...values, tubes: listNumbers(tubes), suggestedRezizCount },
    };
  },
  ADDRESS_MISSING: ({ task: { subject }, language }) => {
    // The word is passed separately from the rest of the label: "KVz 201" becomes the kind "KVz"
    // and the label "201". Without cutting it off, the description would contain the word twice.
    const kind = nameKind(subject.kind, language);
    // The number of a cabinet mostly begins with this word: "KVz 201".
    const label = subject.label.startsWith(`${kind} `) ? subject.label.slice(kind.length + 1) : subject.label;
    return {
      ...{ stem: 'missingAddress', isTold: true },
      title: { label: subject.label },
      description: { kind, label },
    };
  },
  HEADER_DETAIL_MISMATCH: ({ task }) => {
    const [issue] = task.issues;
    // If the issue carries no such details, each number is shown as a dash and the range is left
    // out.
    const mismatch = issue && headerMismatchOf(issue);
    const values = {
      kvz: task.subject.label,
      headerFibers: mismatch?.headerFibers ?? '—',
      headerBundles: mismatch?.headerBundles ?? '—',
      detailFibers: mismatch?.detailFibers ?? '—',
      detailBundles: mismatch?.detailBundles ?? '—',
      tubeRange: mismatch?.tubes ? ` (Bd ${mismatch.tubes})` : '',
    };
    return { stem: 'headerMismatch', title: values, description: values, cause: values };
  },
  RECORD_MISNAMED: ({ survey, task: { misnamed }, language }) => {
    const values = {
      sheet: misnamed[0]?.sheet ?? '—',
      written: listNames(misnamed.map(({ written }) => written)),
      id: listNames(misnamed.map(({ id }) => id)),
      object: listNames(misnamed.map(({ key }) => survey.subject(key)?.label ?? '—')),
    };
    // The sentence is complete in itself, so title and description need no values. describeTask
    // then leaves the description key empty and passes the sentence on as the cause.
    const text = writeSentence(language, { code: 'RECORD_MISNAMED', values });
    return { stem: 'generic', title: {}, description: {}, text };
  },
  MUFFE_SPLICE_REVIEW: ({ task }) => {
    const values = { muffe: task.subject.label, count: task.issues.length };
    return { stem: 'muffeSpliceReview', title: values, description: values };
  },
  MUFFE_TRANSIT_REVIEW: ({ survey, task }) => {
    // Each issue stands for one splice row, which names the cable on either side. Equal cables are
    // named once, so there may be fewer names than the count suggests.
    const rows = task.issues.map(({ lineage }) => survey.row('SpliceMap', lineage?.rowNumber ?? 0));
    const nameCables = (column: 'IncomingCableId' | 'OutgoingCableId') =>
      listNames(rows.map((row) => survey.cable(row.text(column))?.cableDesignation ?? '—'));
    return {
      stem: 'muffeTransit',
      title: { muffe: task.subject.label },
      description: {
        count: rows.length,
        incoming: nameCables('IncomingCableId'),
        outgoing: nameCables('OutgoingCableId'),
      },
    };
  },
  MUFFE_UNALLOCATED_TUBES: ({ survey, task, cable, tubes }) => {
    // The tubes are given twice: as a range to read, and as plain numbers separated by commas. The
    // ids of closure and cable go with them, since the labels alone don't identify the records.
    const values = {
      cable: cable?.cableDesignation ?? '—',
      rezizCount: sizeOf(cable).rezizCount,
      tubePrefix: cable ? tubeWordOf(cable) : 'Bd',
      range: listNumbers(tubes),
      count: tubes.length,
      muffe: task.subject.label,
      muffeId: task.subject.id,
      cableId: cable ? survey.idOf(cable.key) : '',
      tubesCsv: tubes.join(','),
    };
    return { stem: 'muffeUnallocated', title: values, description: values, cause: values };
  },
  MUFFE_HOUSE_DROPS: ({ task, cable, tubes }) => {
    const muffe = task.subject.label;
    const incoming = cable?.cableDesignation ?? '—';
    const description = { muffe, count: tubes.length, incoming, tubes: listNumbers(tubes) };
    return { stem: 'muffeHouseDrop', title: { muffe }, description };
  },
  EVS_UNASSIGNED: (facts) => describeEvs('evsUnassigned', facts),
  EVS_CONFLICT: (facts) => describeEvs('evsConflict', facts),
  EVS_VALUE_MISMATCH: (facts) => {
    // The title comes from evsIdMismatch, but the description from evsCauseDynamic. That one is
    // given the message among its values, so isTold keeps it from appearing again as the cause.
    return { ...describeEvs('evsIdMismatch', facts), descriptionStem: 'evsCauseDynamic', isTold: true };
  },
  // Shows the EVS numbers that the rows have now, such as "EVS 3", in place of the value from the
  // upload that describeEvs uses by default.
  EVS_REVIEW: (facts) => describeEvs('evsReviewConfirm', facts, listCells(facts, 'EvsNumber', 'EVS ')),
  EVS_LOCAL_FIBERS: (facts) => describeEvs('evsLocalFibers', facts, listCells(facts, 'FiberRange')),
  POP_UNALLOCATED_TUBES: ({ task, cable, tubes }) => {
    const values = {
      cable: task.subject.label,
      rezizCount: sizeOf(cable).rezizCount,
      range: listNumbers(tubes),
      count: tubes.length,
    };
    return { stem: 'popUnallocated', title: values, description: values, cause: values };
  },
  RESERVE_REVIEW: ({ task }) => {
    const values = { count: task.issues.length };
    return { stem: 'reserveReview', title: values, description: values };
  },
  CONDUIT_INFO: ({ survey, task }) => {
    // Issues whose cable isn't found are dropped. The title quotes the microduct of the first
    // cable only, while the description names the others as well.
    const cables = task.issues.flatMap(({ objectKey = '' }) => survey.cableOf(objectKey) ?? []);
    return {
      stem: 'conduitInfo',
      title: { spec: cables[0]?.microduct.rawSpec ?? '—' },
      description: { cables: listNames(cables.map(({ cableDesignation }) => cableDesignation)) },
    };
  },
  GENERIC: describeGeneric,
};

/** Returns the texts of a task, as keys of the catalogue with their values. */
export function describeTask(
  survey: Survey,
  task: Task,
  cableAtPop: CableAtPop | undefined,
  language: IssueLanguage,
): TaskTexts {
  const named = task.issues.map((issue) => findTubes(survey, issue));
  const cable = named[0]?.cable;
  // Tube numbers mean something only within one cable. If a later issue is about another cable
  // than the first, its tubes are left out rather than mixed in.
  const tubes = new Set(named.flatMap((own) => (own.cable === cable ? own.tubes : [])));
  const message = task.issues[0]?.message ?? '';
  // The tubes are sorted by number, as the default order would compare them as texts and put 10
  // before 2.
  const wording = wordings[task.type]({
    ...{ survey, language, task, message, cable, cableAtPop },
    tubes: [...tubes].sort((a, b) => a - b),
  });
  // A complete text takes precedence as the cause. Otherwise the first message is shown, unless
  // the description already tells it or hasCause rules it out.
  const { stem, descriptionStem = stem, cause, isTold, text } = wording;
  return {
    titleKey: keyOfText(stem, 'Title'),
    titleParams: wording.title,
    // Without a description from the catalogue, panels show the cause instead.
    descriptionKey: text === undefined ? keyOfText(descriptionStem, 'Desc') : '',
    descriptionParams: wording.description,
    cause: text ?? (isTold || !hasCause(task) ? '' : message),
    ...(cause && { causeKey: keyOfText(stem, 'Cause'), causeParams: cause }),
  };
}

/**
 * Whether a task shows its issue's message as the cause. With several issues, the message would seem to apply to
 * all; issues that only need a confirmation have no cause.
 */
function hasCause({ issues }: Task): boolean {
  return issues.length === 1 && !issues.some(needsConfirmation);
}

function keyOfText(stem: string, part: 'Title' | 'Desc' | 'Cause'): string {
  return `projectImport.engineering.groups.${stem}${part}`;
}

/**
 * Up to three merged messages are written out in full. The limit applies after merging, so ten
 * issues with the same wording still fit, while the count in the catalogue's text covers every
 * single issue.
 */
function describeGeneric({ task, message, language }: Facts): Wording {
  const messages = joinMessages(task.issues, language);
  // With more messages, the catalogue's text shows the first one and the number of issues.
  if (messages.length <= MOST_MESSAGES) {
    return { stem: 'generic', title: {}, description: {}, text: messages.join(' ') };
  }
  return { stem: 'generic', title: {}, description: { message, count: task.issues.length }, isTold: true };
}

function describeRoute(stem: string, { survey, task }: Facts): Wording {
  // The route is read from the connection row, so it shows what the source says even if an end
  // doesn't exist. Without a connection, both ends are dashes.
  const row = survey.connectionOf(task.issues[0]?.objectKey ?? '');
  const { from, to } = row ? readRoute(row, survey.labelOf) : { from: '—', to: '—' };
  const cable = task.subject.label;
  return { stem, title: { cable }, description: { cable, from, to } };
}

function describeEvs(
  stem: string,
  { task, tubes, cableAtPop, message }: Facts,
  original = cableAtPop?.originalEvsValue ?? '—',
): Wording {
  // The count is the number of distinct tubes, not of issues.
  const values = {
    cable: task.subject.label,
    count: tubes.length,
    original,
    neededEvs: cableAtPop?.neededEvsCount ?? 1,
    cause: message,
  };
  return { stem, title: values, description: values };
}

/** Lists the values in one column of the task's rows, each value once. */
function listCells({ survey, task }: Facts, column: 'EvsNumber' | 'FiberRange', word = ''): string {
  const rows = task.issues.flatMap(placesOf).map(({ row }) => survey.row('EVSSpliceMap', row));
  return listNames(rows.flatMap((row) => (row.text(column) ? `${word}${row.text(column)}` : [])));
}

function sizeOf(cable: ImportCable | undefined) {
  return { rezizCount: cable?.rezizCount ?? 0, tubeCount: cable?.tubeCount ?? 0 };
}

/** Merges equal messages about several rows into one. */
function joinMessages(issues: readonly ImportIssue[], language: IssueLanguage): string[] {
  // Messages are alike if they differ only in their place. The sheet and field belong to the key,
  // since the same wording about another column must stay separate.
  const alike = groupBy(issues, ({ message, lineage, details }) =>
    JSON.stringify([lineage?.sheet, details?.field, withoutPlace(message)]),
  );
  // A message that stands alone keeps its own place. Several alike are led by one place that lists
  // all their rows, followed by the wording once: issues in rows 4, 7 and 9 become one text.
  return [...alike.values()].flatMap(([issue, ...others]) => {
    if (issue === undefined || others.length === 0) return issue?.message ?? [];
    const places = [issue, ...others].flatMap(placesOf);
    const [place] = places;
    // If none of the issues has a place, there are no rows to list, and one message speaks for
    // all.
    if (place === undefined) return issue.message;
    const column = issue.details?.field;
    const rows = places.map(({ row }) => row);
    const start = writePlace(language, {
      sheet: place.sheet,
      rows,
      ...(typeof column === 'string' && { column }),
    });
    return `${start}: ${withoutPlace(issue.message)}`;
  });
}

/**
 * These limits are read only when the functions above are called. Code that ran while the module
 * loads would fail here, because a const can't be read before its declaration.
 */
const MOST_MESSAGES = 3;
const MOST_NAMES = 4;

/** Lists each name once, and only as many as the user can take in. */
export function listNames(names: readonly string[]): string {
  const all = [...new Set(names.filter(Boolean))];
  // Four names are shown in full; with five, the first four are followed by "…". If no name is
  // left, the result is a dash, so the texts never have a gap.
  return [...all.slice(0, MOST_NAMES), ...(all.length > MOST_NAMES ? ['…'] : [])].join(', ') || '—';
}
