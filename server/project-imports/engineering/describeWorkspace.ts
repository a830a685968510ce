/*
 * Turns the draft of an import into the records that the engineering editors show. One survey of
 * the draft is made first and handed to every describing function, so that all records rest on the
 * same model and ids. The functions below walk through the model's objects, take ids and keys from
 * them, and read most texts from the matching sheet rows, so that editors show what the cells say.
 * Cables, EVS records, reserves and loose tubes are worked out by the imported functions.
 */
import type {
  EngineeringKvz,
  EngineeringMuffe,
  EngineeringPop,
  EngineeringSchacht,
  EngineeringWorkspace,
  MuffeSpliceRow,
} from '../../../src/core/contracts/engineeringWorkspace.ts';
import type { ImportCable, ImportModel } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { joinMuffe } from '../../../src/core/display/joinMuffe.ts';
import { joinTown } from '../joinTown.ts';
import type { FullImport } from '../modelOf.ts';
import type { Row } from '../Reading.ts';
import { keyOf } from '../recordKeys.ts';
import { type Survey, statusOf, surveyOf, toCount } from '../Survey.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { describeCables } from './describeCables.ts';
import { describeDistributions, describeEvsUnits } from './describeEvs.ts';
import { describeReserves } from './describeReserves.ts';
import { findLooseTubes } from './findLooseTubes.ts';

/** Returns the records that the engineering editors work on. */
export function describeWorkspace(draft: FullImport, language: IssueLanguage): EngineeringWorkspace {
  const survey = surveyOf(draft, language);
  // Several POPs set multiPopBlocked, while none or a single one leaves it false.
  return {
    isUniversal: true,
    multiPopBlocked: survey.model.pops.length > 1,
    pops: describePops(survey),
    cables: describeCables(survey, draft),
    muffes: describeMuffes(survey),
    kvzs: describeKvzs(survey),
    schachts: describeSchachts(survey),
    evsUnits: describeEvsUnits(survey),
    evsByCable: describeDistributions(survey, draft),
    reserves: describeReserves(survey),
  };
}

function describePops(survey: Survey): EngineeringPop[] {
  return survey.model.pops.map((pop) => {
    const row = survey.rowOf('PoP', pop);
    // A POP without a source sheet has no row to read from, so its number and address come from
    // the model. City and note are still asked of the row, so rowOf has to return one even then.
    const isMade = pop.lineage.sheet === undefined;
    return {
      id: survey.idOf(pop.key),
      number: isMade ? pop.designation : row.text('PopNumber'),
      physicalType: pop.physicalType,
      address: isMade ? pop.address : row.text('Address'),
      city: row.text('City'),
      note: row.text('Note'),
      isProvisional: pop.recognitionStatus === 'AUTO_CREATED_REVIEW_REQUIRED',
    };
  });
}

function describeMuffes(survey: Survey): EngineeringMuffe[] {
  const { model, idOf } = survey;
  // The lookups are built once, before the loop, so that the sheets and cables aren't searched
  // again for each closure.
  const cableIds = listByEnd(model, ({ key }) => idOf(key));
  // The cell holds an id, while closures are looked up by key. Without keyOf, the lookup below
  // would miss the rows and the closure would seem to have no splices.
  const spliceRows = groupBy(survey.rows('SpliceMap'), (row) => keyOf('Muffe', row.text('MuffeId')));
  const schachts = new Map(model.schachts.map((schacht) => [schacht.key, survey.rowOf('Schacht', schacht)]));
  const looseTubes = findLooseTubes(survey);
  return model.muffes.map((muffe) => {
    const row = survey.rowOf('Muffe', muffe);
    // Undefined if the closure refers to no known Schacht. Its address is then empty, but the
    // closure stays in the list.
    const schacht = schachts.get(muffe.schachtKey);
    return {
      id: idOf(muffe.key),
      label: joinMuffe(muffe.schachtNumber, muffe.designation),
      designation: row.text('Designation'),
      muffeType: row.text('MuffeType'),
      schachtAddress: schacht ? joinTown(schacht.text('Address'), schacht.text('City')) : '',
      note: row.text('Note'),
      connectedCableIds: cableIds.get(muffe.key) ?? [],
      // A tube that leads straight to a house isn't spliced onto another cable.
      spliceRows: (spliceRows.get(muffe.key) ?? [])
        .filter((splice) => splice.text('SpliceType').toUpperCase() !== 'HOUSE_DROP')
        .map((splice) => describeSplice(survey, splice)),
      unallocatedTubes: looseTubes.get(muffe.key) ?? [],
    };
  });
}

/**
 * Maps the key of a place to the ids of the cables that start or end there. A cable from A to B is
 * thus listed under both A and B.
 */
function listByEnd({ cables }: ImportModel, idOf: (cable: ImportCable) => string): Map<string, string[]> {
  // The set keeps a cable whose two ends share a key from being listed twice at that place.
  const ends = cables.flatMap((cable) =>
    [...new Set([cable.endA.key, cable.endB.key])].map((place) => ({ place, id: idOf(cable) })),
  );
  // Drops the place from the grouped entries, since it's the key of the map already.
  return new Map(
    [...groupBy(ends, ({ place }) => place)].map(([place, own]) => [place, own.map(({ id }) => id)]),
  );
}

function describeSplice(survey: Survey, row: Row<'SpliceMap'>): MuffeSpliceRow {
  // A cell may be empty or name an unknown cable. The row is still described then, with the id
  // that belongs to an empty key.
  const idOf = (column: 'IncomingCableId' | 'OutgoingCableId') =>
    survey.idOf(survey.cable(row.text(column))?.key ?? '');
  // Lesser issues don't count: a confirmed row with a mere warning stays confirmed, whereas one
  // with an error is reported as REVIEW_REQUIRED. Any other status passes through unchanged.
  const isWrong = survey.issuesAt(row).some(({ severity }) => severity === 'ERROR');
  const status = statusOf(row);
  return {
    row: row.number,
    incomingCableId: idOf('IncomingCableId'),
    incomingHkBd: toCount(row.text('IncomingHkBd')),
    outgoingCableId: idOf('OutgoingCableId'),
    outgoingBd: toCount(row.text('OutgoingBd')),
    spliceType: row.text('SpliceType').toUpperCase(),
    // A row with a mistake needs a review, even if its author has confirmed it.
    reviewStatus: isWrong && status === 'CONFIRMED' ? 'REVIEW_REQUIRED' : status,
  };
}

function describeKvzs(survey: Survey): EngineeringKvz[] {
  return survey.model.kvzs.map((kvz) => {
    const row = survey.rowOf('KVz', kvz);
    // A cabinet has the same details as a Schacht, plus its housing type.
    return { ...describePlace(survey, kvz.key, row), housingType: row.text('HousingType') };
  });
}

function describeSchachts(survey: Survey): EngineeringSchacht[] {
  return survey.model.schachts.map((schacht) =>
    describePlace(survey, schacht.key, survey.rowOf('Schacht', schacht)),
  );
}

/**
 * Serves both sheets, since they share these column names. The id comes from the model's key and
 * the rest from the cells, so a column renamed in one sheet has to be handled here.
 */
function describePlace({ idOf }: Survey, key: string, row: Row<'KVz' | 'Schacht'>): EngineeringSchacht {
  return {
    id: idOf(key),
    number: row.text('Number'),
    address: row.text('Address'),
    city: row.text('City'),
    note: row.text('Note'),
  };
}
