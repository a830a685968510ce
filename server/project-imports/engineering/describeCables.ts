/*
 * Builds the workspace's record of each cable from the imported model and from the source rows
 * behind it. Splices, EVS uses and issues are first grouped by cable key, so that each cable can
 * then pick out its own share. The type of the start is told from the splices and the connection
 * together, but describeEnd falls back on such told values only if the model doesn't know the end.
 * The splices that lead onto a cable also supply the list of its tubes.
 */
import type { EngineeringCable } from '../../../src/core/contracts/engineeringWorkspace.ts';
import type { ImportCableEnd, ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import type { FullImport } from '../modelOf.ts';
import type { Row } from '../Reading.ts';
import { nameColor } from '../readMicroduct.ts';
import { keyOf } from '../recordKeys.ts';
import { type Survey, statusOf, toCount } from '../Survey.ts';
import { toMeasure } from '../toMeasure.ts';
import { findFormerRoutes } from './findFormerRoutes.ts';

export function describeCables(survey: Survey, draft: FullImport): EngineeringCable[] {
  const { model, evsUses, idOf } = survey;
  const formerRoutes = findFormerRoutes(survey, draft);
  // Only spliced uses count as dependent on a cable, so one whose tubes are all reserves shows 0.
  // Uses without a cable are gathered under undefined, which no cable asks for.
  const evsUsesByCable = groupBy(
    evsUses.filter(({ isSpliced }) => isSpliced),
    ({ cable }) => cable?.key,
  );
  // Grouped by the outgoing cable, so a cable finds the splices that lead onto it, not those that
  // consume its own tubes further on.
  const splicesByCable = groupBy(survey.rows('SpliceMap'), (row) =>
    keyOf('Cables', row.text('OutgoingCableId')),
  );
  const kvzNumbers = new Map(model.kvzs.map(({ key, number }) => [key, number]));
  const warnings = groupBy(model.issues.filter(isAboutCable), ({ objectKey }) => objectKey);
  return model.cables.map((cable) => {
    const { key, microduct } = cable;
    const row = survey.rowOf('Cables', cable);
    // A cable may have no connection row. The told ids and the told type of the far end are then
    // undefined, and describeEnd's defaults turn them into empty texts.
    const connection = survey.connectionOf(key);
    const splices = splicesByCable.get(key) ?? [];
    const fromType = tellStart(splices, connection);
    const from = describeEnd(survey, cable.endA, fromType, connection?.text('FromId'));
    const to = describeEnd(survey, cable.endB, connection?.text('ToType'), connection?.text('ToId'));
    return {
      id: idOf(key),
      designation: cable.cableDesignation,
      rezizCount: cable.rezizCount,
      tubeCount: cable.tubeCount,
      ...{ fromType: from.type, fromId: from.id, fromLabel: from.label, hasMissingFrom: from.id === '' },
      ...{ toType: to.type, toId: to.id, toLabel: to.label, hasMissingTo: to.id === '' },
      dependentEvsCount: evsUsesByCable.get(key)?.length ?? 0,
      cableType: row.text('CableType'),
      cableColor: nameColor(cable.cableColor),
      microductColor: nameColor(microduct.color),
      microductCount: microduct.ductCount,
      microductDiameterMm: microduct.diameterMm,
      microductRaw: row.text('MicroductSpec'),
      isConduitOnly: microduct.isConduitOnly,
      designLengthMeters: toMeasure(row.text('DesignLengthMeters'), 'm'),
      note: row.text('Note'),
      previousRouteLabel: formerRoutes.get(connection?.number ?? 0),
      engineeringWarnings: (warnings.get(key) ?? []).map(({ message }) => message),
      bdAssignments: describeTubes(splices, kvzNumbers),
    };
  });
}

/**
 * Issues without a lineage are left out too, since they name no sheet.
 */
function isAboutCable({ severity, lineage }: ImportIssue): boolean {
  return severity !== 'INFO' && (lineage?.sheet === 'Cables' || lineage?.sheet === 'Connections');
}

/**
 * Returns the type of a cable's start: a closure if the connection names one with splices onto the cable, or if
 * splices exist and the connection names no type.
 */
function tellStart(splices: readonly Row<'SpliceMap'>[], connection?: Row<'Connections'>): string {
  // A row without an incoming cable, such as a reserve on the outgoing cable, doesn't show that
  // the cable starts at the closure.
  const muffeIds = splices
    .filter((splice) => splice.text('IncomingCableId') !== '')
    .map((splice) => splice.text('MuffeId'));
  const isThere = muffeIds.includes(connection?.text('FromId') ?? '');
  // If the connection says "KVz" but its FromId is the closure of such a splice, the first operand
  // is false and the result is "Muffe". If the id differs, "KVz" stands. An empty FromType also
  // falls through to the splices.
  return (!isThere && connection?.text('FromType')) || (muffeIds.length > 0 ? 'Muffe' : '');
}

/** An end that is missing in the source has no id, but keeps the type that it should have. */
function describeEnd({ model, idOf, labelOf }: Survey, end: ImportCableEnd, toldType = '', toldId = '') {
  // An empty id means that the end isn't recorded in the source. The callers rely on this:
  // hasMissingFrom and hasMissingTo test for the empty id.
  const id = idOf(end.key);
  if (id === '') {
    // Without a told type, the told id is looked up among the closures first, then among the
    // cabinets, so an id found in both counts as a closure.
    const named = (['Muffe', 'KVz'] as const).find(
      (kind) => toldId !== '' && idOf(keyOf(kind, toldId)) !== '',
    );
    const type = (toldType || named || '').toUpperCase();
    return { id, type, label: end.kind === 'POP' ? labelOf(end) : '' };
  }
  // A known POP is shown by its physical type if it has one; the other ends show their kind.
  const pop = end.kind === 'POP' ? model.pops.find(({ key }) => key === end.key) : undefined;
  return { id, type: pop?.physicalType ?? end.kind, label: labelOf(end) };
}

/** Lists what is spliced onto the tubes of a cable that leaves a closure. */
function describeTubes(rows: readonly Row<'SpliceMap'>[], kvzNumbers: ReadonlyMap<string, string>) {
  return rows.flatMap((row) => {
    // A tube can't be listed without its number, and a reserve has nothing spliced onto it, so
    // both kinds of row are skipped.
    const bd = toCount(row.text('OutgoingBd'));
    if (bd === null || row.text('SpliceType').toUpperCase() === 'RESERVE') return [];
    return {
      bd,
      hkBd: toCount(row.text('IncomingHkBd')),
      targetKvzLabel: kvzNumbers.get(keyOf('KVz', row.text('TargetKvzId'))) ?? '',
      reviewStatus: statusOf(row),
    };
  });
}
