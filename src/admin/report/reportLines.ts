import type {
  MeasuredCable,
  ReportedKvz,
  ReportedMuffe,
  ReportedPop,
} from '../../core/contracts/periodReport.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { formatReading } from '../../core/display/decimals.ts';
import type { TextKey, TextValues } from '../../translations/translate.ts';

/** The text of the first key that has one: `translateFirst` for the reader's language, or another lookup. */
export type FindText = (keys: readonly string[], values?: TextValues) => string | undefined;

/** What `useTexts` gives. */
export interface ReportTexts {
  readonly tFirst: FindText;
  readonly locale: string;
}

/** One line of a card: what it says, and the list that belongs to it. `writeLine` puts it together. */
export interface ReportLine {
  readonly start: string;
  readonly details: readonly string[];
  readonly separator: string;
  readonly end: string;
}

/** What was done in the period, and what is left now: nothing once all is completed. */
export interface ReportLines {
  readonly done: readonly ReportLine[];
  readonly remaining: readonly ReportLine[];
}

export function writeLine({ start, details, separator, end }: ReportLine): string {
  return start + details.join(separator) + end;
}

export function describeKvz(kvz: ReportedKvz, texts: ReportTexts): ReportLines {
  const { text, nameKvzItem, measured, notes, missingLengths } = createWording(texts);
  const { doneInPeriod: work, remainingWork: rest } = kvz;
  const done = [
    ...listed(text('periodReport.checklistClosed'), work.checklistCompletedCodes.map(nameKvzItem), ', '),
    ...when(
      work.cassettesUpdated,
      text('periodReport.cassettesProgress', {
        installed: work.installedCassettes,
        planned: work.plannedCassettes,
      }),
    ),
    ...measured(work.cablesMeasured),
    ...notes(work),
  ];
  return {
    done: done.length > 0 ? done : [plain(text('periodReport.activityRecorded'))],
    remaining: rest.isFullyCompleted
      ? []
      : [
          bracketed(
            text('periodReport.checklistRemaining', {
              done: rest.checklistCompleted,
              total: rest.checklistTotal,
            }),
            rest.remainingChecklistItems.map(nameKvzItem),
          ),
          plain(
            text('periodReport.cassettesRemaining', {
              remaining: rest.remainingCassettes,
              installed: rest.installedCassettes,
              planned: rest.plannedCassettes,
            }),
          ),
          ...missingLengths(rest),
        ],
  };
}

export function describeMuffe(muffe: ReportedMuffe, texts: ReportTexts): ReportLines {
  const { text, nameCable, nameMuffeItem, splices, measured, notes, missingLengths } = createWording(texts);
  const { doneInPeriod: work, remainingWork: rest } = muffe;
  const spliced = work.spliceDetailsInPeriod.map(
    ({ sourceCable, sourceTube, targetLabel }) =>
      `${nameCable(sourceCable)} HK-Bd ${sourceTube} → ${cleanLabel(targetLabel, '?')}`,
  );
  return {
    done: [
      ...splices(work.splicesCompletedInPeriod, spliced),
      ...listed(
        text('periodReport.checklistClosed'),
        work.checklistCompletedInPeriod.map(nameMuffeItem),
        ', ',
      ),
      ...when(
        work.installedCassettes !== null && work.cassettesUpdatedInPeriod,
        text('periodReport.muffeCassettesDone', { count: work.installedCassettes ?? 0 }),
      ),
      ...measured(work.cablesMeasuredInPeriod),
      ...notes(work),
    ],
    remaining: rest.isFullyCompleted
      ? []
      : [
          bracketed(
            text('periodReport.splicesRemainingSummary', {
              remaining: rest.splicesRemaining,
              done: rest.splicesCompletedTotal,
              total: rest.splicesTotal,
            }),
            rest.remainingDirections.map(
              ({ directionLabel, remainingSplices }) =>
                `${cleanLabel(directionLabel, '?')}: ${remainingSplices}`,
            ),
          ),
          ...listed(
            text('periodReport.checklistRemainingList'),
            rest.remainingChecklistItems.map(nameMuffeItem),
            ', ',
          ),
          ...missingLengths(rest),
        ],
  };
}

/** Of a POP only what is done is told. */
export function describePop(pop: ReportedPop, texts: ReportTexts): readonly ReportLine[] {
  const { text, nameCable, splices, measured, notes } = createWording(texts);
  const { completedWorkOnly: work } = pop;
  const spliced = work.evsSpliceDetailsInPeriod.map(
    ({ evsNumber, cassetteNumber, positionCode, sourceCable, sourceTube }) =>
      `EVS ${evsNumber ?? '?'} ${cassetteNumber ?? '?'}/${positionCode || '?'} ` +
      `(${nameCable(sourceCable)} HK-Bd ${sourceTube})`,
  );
  return [
    ...when(
      work.installationCompletedInPeriod || work.installationCompleted,
      text('periodReport.popInstallDone'),
    ),
    ...splices(work.splicesCompletedInPeriod, spliced),
    ...measured(work.cablesMeasuredInPeriod),
    ...notes(work),
  ];
}

/** What the lines of several kinds of objects say alike. */
function createWording({ tFirst, locale }: ReportTexts) {
  const text = (key: TextKey, values?: TextValues) => tFirst([key], values) ?? key;
  const nameCable = (name: string) => cleanLabel(name, text('reziz.physicalCable'));
  return {
    text,
    nameCable,
    nameKvzItem: (code: string) => tFirst([`checklist.${code}`]) ?? code,
    nameMuffeItem: (code: string) =>
      code === 'CASSETTES_CHOICE'
        ? text('periodReport.muffeCassettesMissing')
        : (tFirst([`network.checklist.${code}`]) ?? code),
    splices: (count: number, details: readonly string[]) =>
      count > 0 ? withDetails(text('periodReport.splicesDoneCount', { count }), details, '; ') : [],
    measured: (cables: readonly MeasuredCable[]) =>
      cables.map(({ cableName, lengthMeters }) => {
        const length =
          lengthMeters === null
            ? text('periodReport.markersUpdated')
            : `${formatReading(lengthMeters, locale)} ${text('meterUnit')}`;
        return plain(`${nameCable(cableName)}: ${length}`);
      }),
    notes: ({ photosAdded, commentsAdded }: { photosAdded: number; commentsAdded: number }) => [
      ...when(photosAdded > 0, text('periodReport.photosCount', { count: photosAdded })),
      ...when(commentsAdded > 0, text('periodReport.commentsCount', { count: commentsAdded })),
    ],
    missingLengths: (rest: ReportedKvz['remainingWork'] | ReportedMuffe['remainingWork']) =>
      when(
        rest.cablesMissingLengthCount > 0,
        text('periodReport.cablesMissingLength', {
          count: rest.cablesMissingLengthCount,
          names: rest.cablesMissingLength.map(({ cableName }) => nameCable(cableName)).join(', '),
        }),
      ),
  };
}

function plain(start: string): ReportLine {
  return { start, details: [], separator: '', end: '' };
}

function when(holds: boolean, start: string): ReportLine[] {
  return holds ? [plain(start)] : [];
}

/** Nothing without details. */
function listed(start: string, details: readonly string[], separator: string): ReportLine[] {
  return details.length > 0 ? withDetails(start, details, separator) : [];
}

function withDetails(start: string, details: readonly string[], separator: string): ReportLine[] {
  return details.length > 0 ? [{ start: `${start}: `, details, separator, end: '' }] : [plain(start)];
}

function bracketed(start: string, details: readonly string[]): ReportLine {
  return details.length > 0 ? { start: `${start} (`, details, separator: ', ', end: ')' } : plain(start);
}
