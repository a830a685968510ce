/*
 * Turns the import model, whose records refer to each other by key, into flat records that already
 * contain the names, colours and addresses to display. nameRecords first indexes the model once,
 * and the lookups it returns are handed to the functions that describe units, closures' plans and
 * POP plans. A key that leads nowhere yields an empty text, null or zero instead of an error, so
 * an import with mistakes can still be shown. The model itself is only read.
 */
import type {
  ImportCable,
  ImportEvsUnit,
  ImportModel,
  ImportMuffePlan,
  ImportPopPlan,
  ImportReserve,
  Lineage,
} from '../../src/core/contracts/importModel.ts';
import type {
  PageSource,
  PreviewEvsUnit,
  PreviewModel,
  PreviewMuffePlan,
  PreviewPopPlan,
  PreviewReserve,
} from '../../src/core/contracts/importPreview.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { labelPlaces } from './labelPlaces.ts';

/**
 * Returns the model as the wizard's screens show it: each record with the names and colours of the objects it
 * refers to.
 */
export function previewOf(model: ImportModel): PreviewModel {
  const names = nameRecords(model);
  const { cableOf, labelOf, addressOf } = names;
  // Listed once for all closures, so that the cables needn't be searched again for each of them. A
  // closure at which no cable ends gets an empty list below.
  const cablesByPlace = listByEnd(model.cables);
  return {
    project: { name: model.project.name, locality: model.project.locality },
    pops: model.pops.map(({ key, designation, physicalType, address, recognitionStatus }) => {
      return { key, designation, physicalType, address, recognitionStatus };
    }),
    kvzs: model.kvzs.map((kvz) => {
      // If the model has no cable with this key, the designation is empty and the colour and duct
      // are null, while the key itself is still passed on.
      const feed = cableOf(kvz.incomingCableKey);
      return {
        key: kvz.key,
        number: kvz.number,
        address: kvz.address,
        plannedCassettes: kvz.plannedCassettes,
        incomingCableKey: kvz.incomingCableKey,
        isDirectFromPop: kvz.isDirectFromPop,
        incomingCableDesignation: feed.cableDesignation,
        incomingCableColor: feed.cableColor,
        incomingDuctSpec: feed.ductSpecRaw,
        ...pageOf(kvz.lineage),
      };
    }),
    muffes: model.muffes.map(({ key, schachtKey, schachtNumber, designation, role }) => ({
      key,
      schachtNumber,
      designation,
      role,
      schachtAddress: addressOf(schachtKey),
      cableDesignations: cablesByPlace.get(key) ?? [],
    })),
    evsUnits: describeUnits(model, names),
    cables: model.cables.map((cable) => ({
      key: cable.key,
      cableDesignation: cable.cableDesignation,
      connectionType: cable.connectionType,
      endA: cable.endA,
      endB: cable.endB,
      rezizCount: cable.rezizCount,
      tubeCount: cable.tubeCount,
      cableColor: cable.cableColor,
      designLengthMeters: cable.designLengthMeters,
      endALabel: labelOf(cable.endA),
      endBLabel: labelOf(cable.endB),
      ductSpecRaw: cable.microduct.rawSpec,
      isConduitOnly: cable.microduct.isConduitOnly,
      ...pageOf(cable.lineage),
    })),
    muffePlans: model.muffePlans.map((plan) => describeMuffePlan(plan, names)),
    popPlans: model.popPlans.map((plan) => describePopPlan(plan, names)),
  };
}

type Names = ReturnType<typeof nameRecords>;

/**
 * Builds the indexes by key and returns lookups that share them. If two records had the same key,
 * the later one would be found.
 */
function nameRecords(model: ImportModel) {
  const cables = new Map(model.cables.map((cable) => [cable.key, cable]));
  const muffes = new Map(model.muffes.map((muffe) => [muffe.key, muffe]));
  const pops = new Map(model.pops.map((pop) => [pop.key, pop]));
  const addresses = new Map(model.schachts.map(({ key, address }) => [key, address]));
  const labelOf = labelPlaces(model);
  return {
    labelOf,
    addressOf: (schachtKey: string) => addresses.get(schachtKey) ?? '',
    // Takes two steps, from the closure to its chamber and from there to the address, because a
    // closure's plan only knows the closure's key. Either step may fail, which gives an empty
    // address.
    muffeAddressOf: (muffeKey: string) => addresses.get(muffes.get(muffeKey)?.schachtKey ?? '') ?? '',
    popOf: (key: string) => ({
      popDesignation: labelOf({ kind: 'POP', key }),
      popAddress: pops.get(key)?.address ?? '',
    }),
    // Returns a superset of what most callers need. They pick single fields, but the cables of a
    // closure's plan take over the whole object, so a field added here shows up there as well.
    cableOf: (key: string) => {
      const cable = cables.get(key);
      return {
        cableDesignation: cable?.cableDesignation ?? '',
        cableColor: cable?.cableColor ?? null,
        ductSpecRaw: cable?.microduct.rawSpec ?? null,
        rezizCount: cable?.rezizCount ?? 0,
        endBLabel: cable ? labelOf(cable.endB) : '',
      };
    },
  };
}

function listByEnd(cables: readonly ImportCable[]): Map<string, string[]> {
  // The set keeps a cable from being listed twice at one place if both of its ends have the same
  // key, as with two unknown ends. A cable C1 from A to B otherwise yields one entry for A and one
  // for B.
  const ends = cables.flatMap(({ endA, endB, cableDesignation }) =>
    [...new Set([endA.key, endB.key])].map((place) => ({ place, cableDesignation })),
  );
  const byPlace = groupBy(ends, ({ place }) => place);
  return new Map([...byPlace].map(([place, there]) => [place, there.map((end) => end.cableDesignation)]));
}

/** Returns the place in a PDF. Workbooks have none. */
function pageOf({ pageNumber, sourceRegion }: Lineage): PageSource {
  return { sourcePage: pageNumber ?? null, sourceRegion: sourceRegion ?? null };
}

function describeUnits({ evsUnits, popPlans }: ImportModel, { cableOf, popOf }: Names): PreviewEvsUnit[] {
  // The separator keeps different numbers apart: 1 and 12 become "1|12", but 11 and 2 become
  // "11|2".
  const slotKey = (...parts: readonly (string | number)[]) => parts.join('|');
  // Collects the splices of all POP plans by the position they occupy. If two splices claim the
  // same position, the later one is shown and the position counts as occupied once.
  const taken = new Map(
    popPlans
      .flatMap(({ assignments }) => assignments)
      .map((splice) => [slotKey(splice.evsKey, splice.cassetteNumber, splice.positionCode), splice]),
  );
  // Starts from the positions that the unit has, not from the splices. A splice at a position that
  // the unit lacks therefore neither appears here nor affects the counts.
  const describeSlots = ({ key, cassettes }: ImportEvsUnit) =>
    cassettes.flatMap(({ number, positions }) =>
      positions.map(({ code, rezizRangeInCassette }) => {
        const slot = { cassetteNumber: number, positionCode: code, rezizRangeInCassette };
        const splice = taken.get(slotKey(key, number, code));
        // A free position carries no fields about a cable at all, so readers have to look at
        // occupied first.
        if (splice === undefined) return { ...slot, occupied: false };
        return {
          ...slot,
          occupied: true,
          cableDesignation: cableOf(splice.sourceCableKey).cableDesignation,
          tubeNumber: splice.sourceTube,
          isReserveDownstream: splice.isReserveDownstream,
          downstreamLabel: splice.downstreamLabel,
        };
      }),
    );
  return evsUnits.map((unit) => {
    const slots = describeSlots(unit);
    // Free positions are the remainder, so both counts always add up to the total: with 12 slots
    // of which 5 are occupied, 7 are free.
    const occupiedCount = slots.filter(({ occupied }) => occupied).length;
    return {
      key: unit.key,
      popKey: unit.popKey,
      number: unit.number,
      cableHints: unit.cableHints,
      popDesignation: popOf(unit.popKey).popDesignation,
      occupiedCount,
      freeCount: slots.length - occupiedCount,
      totalPositions: slots.length,
      slots,
    };
  });
}

function describeMuffePlan(plan: ImportMuffePlan, names: Names): PreviewMuffePlan {
  const { cableOf, muffeAddressOf } = names;
  return {
    muffeKey: plan.muffeKey,
    schachtNumber: plan.schachtNumber,
    muffeDesignation: plan.muffeDesignation,
    role: plan.role,
    schachtAddress: muffeAddressOf(plan.muffeKey),
    cables: plan.cables.map(({ cableKey, role }) => ({ cableKey, role, ...cableOf(cableKey) })),
    assignments: plan.assignments.map((splice) => {
      const source = cableOf(splice.sourceCableKey);
      // Keeps two cases apart: a splice without a target cable gets null as the target's
      // designation, whereas a key that no cable has gets an empty text. The colour is null in
      // both.
      const target = splice.targetCableKey === null ? null : cableOf(splice.targetCableKey);
      return {
        key: splice.key,
        targetKind: splice.targetKind,
        sourceTube: splice.sourceTube,
        targetCableKey: splice.targetCableKey,
        targetTube: splice.targetTube,
        targetLabel: splice.targetLabel,
        houseDropDescription: splice.houseDropDescription,
        isTransit: splice.isTransit,
        sourceCableDesignation: source.cableDesignation,
        sourceCableColor: source.cableColor,
        targetCableDesignation: target?.cableDesignation ?? null,
        targetCableColor: target?.cableColor ?? null,
        ...pageOf(splice.lineage),
      };
    }),
    reserves: plan.reserves.map((reserve) => describeReserve(reserve, names)),
  };
}

/**
 * Unlike the splices of a closure's plan, these carry no page of the source. The number of the
 * unit comes from the splice itself, so no unit has to be looked up.
 */
function describePopPlan(plan: ImportPopPlan, names: Names): PreviewPopPlan {
  return {
    popKey: plan.popKey,
    ...names.popOf(plan.popKey),
    assignments: plan.assignments.map((splice) => {
      const source = names.cableOf(splice.sourceCableKey);
      return {
        key: splice.key,
        sourceCableKey: splice.sourceCableKey,
        sourceTube: splice.sourceTube,
        evsNumber: splice.evsNumber,
        cassetteNumber: splice.cassetteNumber,
        positionCode: splice.positionCode,
        isReserveDownstream: splice.isReserveDownstream,
        downstreamLabel: splice.downstreamLabel,
        sourceCableDesignation: source.cableDesignation,
        sourceCableColor: source.cableColor,
      };
    }),
    reserves: plan.reserves.map((reserve) => describeReserve(reserve, names)),
  };
}

/**
 * Serves both kinds of plan. The cable's key is replaced by its designation and colour.
 */
function describeReserve(reserve: ImportReserve, { cableOf }: Names): PreviewReserve {
  const { key, cableKey, tube, reserveStatus, referenceEvsNumber, note } = reserve;
  const { cableDesignation, cableColor } = cableOf(cableKey);
  return { key, tube, reserveStatus, referenceEvsNumber, note, cableDesignation, cableColor };
}
