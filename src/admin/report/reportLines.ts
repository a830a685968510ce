/*
 * Turns what was reported about an object for a period into the lines of its card. Each describe
 * function asks `createWording` for helpers bound to the user's texts, locale and cables, then
 * spreads their results into one list. Most helpers return an array of lines, so a fact that
 * doesn't apply is an empty array and vanishes in the spread. Each line stays split into parts
 * until `writeLine` joins them.
 */
import type {
  MeasuredCable,
  ReportedKvz,
  ReportedMuffe,
  ReportedPop,
} from '../../core/contracts/periodReport.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { nameCableText } from '../../core/display/nameCableText.ts';
import { nameIssue } from '../../core/display/nameIssue.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import type { TextKey, TextValues } from '../../translations/translate.ts';

/** Returns the text of the first key that has one, in the user's language. */
export type FindText = (keys: readonly string[], values?: TextValues) => string | undefined;

/**
 * What the lines need from `useTexts`. `cables` are the project's cables, which determine the names of mentioned
 * cables.
 */
export interface ReportTexts {
  /**
   * May return undefined, so callers in this file fall back to the key or the code itself.
   */
  readonly tFirst: FindText;
  readonly locale: string;
  /**
   * Without it, names are worked out against an empty list.
   */
  readonly cables?: readonly KnownCable[];
}

/**
 * One line of a card: a text, then the items of its list with their commas or brackets. `writeLine` joins these
 * parts.
 */
export type ReportLine = readonly string[];

/** What was done in the period, and what is left to do. `remaining` is empty if the object is completed. */
export interface ReportLines {
  readonly done: readonly ReportLine[];
  readonly remaining: readonly ReportLine[];
}

/**
 * Adds only spaces, so commas and brackets must already be attached to the parts: ['Closed:',
 * 'A,', 'B'] becomes "Closed: A, B".
 */
export function writeLine(line: ReportLine): string {
  return line.join(' ');
}

/**
 * The checklist and cassette lines are present whenever the object isn't completed, even if their
 * lists are empty; only the brackets disappear then.
 */
export function describeKvz(kvz: ReportedKvz, texts: ReportTexts): ReportLines {
  const { line, when, text, nameKvzItem, measured, notes, openAtCables } = createWording(texts);
  const { doneInPeriod: work, remainingWork: rest } = kvz;
  const done = [
    ...listed(text('periodReport.checklistClosed'), work.checklistCompletedCodes.map(nameKvzItem)),
    ...when(work.cassettesUpdated, 'periodReport.cassettesProgress', {
      installed: work.installedCassettes,
      planned: work.plannedCassettes,
    }),
    ...measured(work.cablesMeasured),
    ...notes(work),
  ];
  // An object without any specific line still gets a general one, so `done` is never empty here.
  // The other two describe functions have no such fallback and can return an empty list.
  return {
    done: done.length > 0 ? done : [line('periodReport.activityRecorded')],
    remaining: rest.isFullyCompleted
      ? []
      : [
          [
            text('periodReport.checklistRemaining', {
              done: rest.checklistCompleted,
              total: rest.checklistTotal,
            }),
            ...bracketed(rest.remainingChecklistItems.map(nameKvzItem)),
          ],
          line('periodReport.cassettesRemaining', {
            remaining: rest.remainingCassettes,
            installed: rest.installedCassettes,
            planned: rest.plannedCassettes,
          }),
          ...openAtCables(rest),
        ],
  };
}

/**
 * Follows the same pattern as `describeKvz`, but the open checklist items form their own line,
 * which is dropped when there are none. The summary of open splices is followed by the number left
 * in each direction, such as "(North: 4, South: 2)".
 */
export function describeMuffe(muffe: ReportedMuffe, texts: ReportTexts): ReportLines {
  const { when, text, nameCable, nameTarget, nameMuffeItem, splices, measured, notes, openAtCables } =
    createWording(texts);
  const { doneInPeriod: work, remainingWork: rest } = muffe;
  const spliced = work.spliceDetailsInPeriod.map(
    ({ sourceCable, sourceTube, kvzId, targetLabel }) =>
      `${nameCable(sourceCable)} ${nameTube(sourceTube, { kvzId }, 'source')} → ${nameTarget(targetLabel)}`,
  );
  // The cassette line needs a known count, so null drops it. The `?? 0` never reaches the card:
  // the values are built before `when` decides, and must be a number even then.
  return {
    done: [
      ...splices(work.splicesCompletedInPeriod, spliced),
      ...listed(text('periodReport.checklistClosed'), work.checklistCompletedInPeriod.map(nameMuffeItem)),
      ...when(
        work.installedCassettes !== null && work.cassettesUpdatedInPeriod,
        'periodReport.muffeCassettesDone',
        { count: work.installedCassettes ?? 0 },
      ),
      ...measured(work.cablesMeasuredInPeriod),
      ...notes(work),
    ],
    remaining: rest.isFullyCompleted
      ? []
      : [
          [
            text('periodReport.splicesRemainingSummary', {
              remaining: rest.splicesRemaining,
              done: rest.splicesCompletedTotal,
              total: rest.splicesTotal,
            }),
            ...bracketed(
              rest.remainingDirections.map(
                ({ directionLabel, remainingSplices }) =>
                  `${cleanLabel(directionLabel, '?')}: ${remainingSplices}`,
              ),
            ),
          ],
          ...listed(
            text('periodReport.checklistRemainingList'),
            rest.remainingChecklistItems.map(nameMuffeItem),
          ),
          ...openAtCables(rest),
        ],
  };
}

/** Only describes what was done, since reports don't list the remaining work of a POP. */
export function describePop(pop: ReportedPop, texts: ReportTexts): readonly ReportLine[] {
  const { when, nameCable, splices, measured, notes } = createWording(texts);
  const { completedWorkOnly: work } = pop;
  // `??` keeps a zero, whereas `||` also replaces an empty position code. Number 2, cassette 0 and
  // an empty code give "EVS 2 0/?".
  const spliced = work.evsSpliceDetailsInPeriod.map(
    ({ evsNumber, cassetteNumber, positionCode, sourceCable, sourceTube }) =>
      `EVS ${evsNumber ?? '?'} ${cassetteNumber ?? '?'}/${positionCode || '?'} ` +
      `(${nameCable(sourceCable)} ${nameTube(sourceTube, undefined, 'source')})`,
  );
  // Either installation flag is enough for the first line.
  return [
    ...when(work.installationCompletedInPeriod || work.installationCompleted, 'periodReport.popInstallDone'),
    ...splices(work.splicesCompletedInPeriod, spliced),
    ...measured(work.cablesMeasuredInPeriod),
    ...notes(work),
  ];
}

/** The texts that several kinds of objects share. */
function createWording({ tFirst, locale, cables = [] }: ReportTexts) {
  // Shows the key itself if no text is found, so a line never contains undefined.
  const text = (key: TextKey, values?: TextValues) => tFirst([key], values) ?? key;
  const line = (key: TextKey, values?: TextValues): ReportLine => [text(key, values)];
  // Returns one line or none, ready to be spread. The caller's values are evaluated in both cases.
  const when = (holds: boolean, key: TextKey, values?: TextValues) => (holds ? [line(key, values)] : []);
  // Only measured cables pass an ID; splices and missing lengths know just the label.
  const nameCable = (label: string, id?: string) => nameMentionedCableBesideEnds({ id, label }, cables, text);
  return {
    text,
    line,
    when,
    nameCable,
    /** Names what a tube was spliced to: a tube of another cable, or the place where a whole cable leads. */
    nameTarget: (label: string) =>
      cleanLabel(label, '') ? nameCableText(label, cables, undefined, text) : '?',
    // The two kinds of checklist look up their codes under different prefixes, so these helpers
    // aren't interchangeable. An unknown code is shown as it is.
    nameKvzItem: (code: string) => tFirst([`checklist.${code}`]) ?? code,
    nameMuffeItem: (code: string) =>
      code === 'CASSETTES_CHOICE'
        ? text('periodReport.muffeCassettesMissing')
        : (tFirst([`network.checklist.${code}`]) ?? code),
    // The count decides whether there is a line at all: at zero, details are ignored. Three
    // splices with details a and b give the summary with a colon, then "a;" and "b"; without
    // details, the summary stands alone without a colon.
    splices(count: number, details: readonly string[]): ReportLine[] {
      if (count <= 0) return [];
      const summary = text('periodReport.splicesDoneCount', { count });
      return details.length > 0 ? listed(summary, details, ';') : [[summary]];
    },
    measured: (measured: readonly MeasuredCable[]) =>
      measured.map(({ cableId, cableName, lengthMeters }): ReportLine => {
        // Null means that no length was given, while 0 is still written as a reading. The no-break
        // space keeps the number and its unit on one line.
        const length =
          lengthMeters === null
            ? text('periodReport.markersUpdated')
            : `${formatReading(lengthMeters, locale)}\u00a0${text('meterUnit')}`;
        return [`${nameCable(cableName, cableId)}: ${length}`];
      }),
    notes: ({ photosAdded, commentsAdded }: { photosAdded: number; commentsAdded: number }) => [
      ...when(photosAdded > 0, 'periodReport.photosCount', { count: photosAdded }),
      ...when(commentsAdded > 0, 'periodReport.commentsCount', { count: commentsAdded }),
    ],
    // Returns either one line about missing lengths or one line for each problem, never both.
    openAtCables(rest: ReportedKvz['remainingWork'] | ReportedMuffe['remainingWork']): ReportLine[] {
      const { cablesMissingLengthCount: count, cablesMissingLength: unmeasured, issueCodes = [] } = rest;
      // Missing labels and other problems are only listed once all lengths are known, since a label shows the
      // length of its cable.
      if (count === 0)
        return [...new Set(issueCodes.map((code) => nameIssue(code, tFirst)))].map((told) => [told]);
      // The number shown comes from the count, not from this list, so both have to agree in the
      // data.
      const names = unmeasured.map(({ cableName }) => nameCable(cableName)).join(', ');
      return [line('periodReport.cablesMissingLength', { count, names })];
    },
  };
}

/** Returns no line if there are no items. */
function listed(name: string, items: readonly string[], separator = ','): ReportLine[] {
  // The outer array is the list of lines, the inner one the single line with its parts.
  return items.length > 0 ? [[`${name}:`, ...separated(items, separator)]] : [];
}

/**
 * Attaches the brackets to the first and last items. Two items become "(A," and "B)", a single one
 * gets both as "(A)", and an empty list stays empty, without a stray pair of brackets.
 */
function bracketed(items: readonly string[]): readonly string[] {
  return separated(items, ',').map((item, index) => {
    const start = index === 0 ? '(' : '';
    const end = index === items.length - 1 ? ')' : '';
    return start + item + end;
  });
}

/**
 * The last item gets no separator: A, B and C with ";" become "A;", "B;" and "C".
 */
function separated(items: readonly string[], separator: string): readonly string[] {
  return items.map((item, index) => (index < items.length - 1 ? item + separator : item));
}
