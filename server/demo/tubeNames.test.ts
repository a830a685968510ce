/*
 * Checks that the screens, lists and exports call a tube by the word that fits its cable. One demo
 * store is shared by all tests, and beforeAll adds a plan to it before the first of them runs.
 * Each function in screens turns a project into texts, mostly by parsing server views with the
 * shared contracts and passing them to the client's naming functions. The test then searches those
 * texts for cable names and compares the word after each name with the one that the ends of the
 * cable call for.
 */
import { randomUUID } from 'node:crypto';
import { beforeAll, expect, it } from 'vitest';
import { describeMuffe, describePop, writeLine } from '../../src/admin/report/reportLines.ts';
import { CableConnectionWithDrum, CableTube } from '../../src/core/contracts/cables.ts';
import { EvsOccupancy, ListedProposal } from '../../src/core/contracts/documentPlanning.ts';
import { CableDistribution, PlanningCable } from '../../src/core/contracts/networkPlanning.ts';
import { OfflinePackage } from '../../src/core/contracts/offlinePackage.ts';
import { PeriodReport } from '../../src/core/contracts/periodReport.ts';
import { PlanningContext } from '../../src/core/contracts/planning.ts';
import { RouteTrace } from '../../src/core/contracts/routeTrace.ts';
import {
  MuffeSpliceAssignment,
  MuffeSplicePlan,
  PopSpliceAssignment,
  PopSplicePlan,
} from '../../src/core/contracts/splicePlans.ts';
import { SpliceTask } from '../../src/core/contracts/spliceTasks.ts';
import { describeSplice } from '../../src/core/display/describeSplice.ts';
import type { MentionedCable } from '../../src/core/display/nameMentionedCable.ts';
import { nameTube } from '../../src/core/display/nameTube.ts';
import { nameProposedTube } from '../../src/documents/planning/names.ts';
import { listCommentScopes } from '../../src/field-work/object/commentScopes.ts';
import { buildMuffeSpliceModel } from '../../src/field-work/splices/closure/buildMuffeSpliceModel.ts';
import { sourceTubeName, targetTubeName } from '../../src/field-work/splices/closure/spliceWords.ts';
import { describeTube } from '../../src/objects/cables/describeTube.ts';
import { describeRemainingWork } from '../../src/offline/work/describeRemainingWork.ts';
import { photoScopes } from '../../src/photos/photoScopes.ts';
import { formatPopAssignmentLabel } from '../../src/splice-plans/formatPopAssignmentLabel.ts';
import { namePlanTube } from '../../src/splice-plans/planTubes.ts';
import { nameTarget, nameTask } from '../../src/splice-plans/progress/spliceTasks.ts';
import { translateFirst } from '../../src/translations/translate.ts';
import { buildTopologyModel } from '../../src/views/topology/buildTopologyModel.ts';
import { listSlotContent } from '../../src/views/topology/inspector/describeSlot.ts';
import { nameTracedTube } from '../../src/views/trace/nameTracedTubes.ts';
import { completeSplice } from '../changes/changeSplice.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { nameCable } from '../records/nameCable.ts';
import type { ProjectRecord } from '../records/project.ts';
import { makePeriodReport } from '../reports/periodReport.ts';
import { ReportPeriod } from '../reports/ReportPeriod.ts';
import { Store } from '../Store.ts';
import { assignmentView } from '../views/assignmentView.ts';
import { cableView } from '../views/cableView.ts';
import { distributionView } from '../views/distributionView.ts';
import { listedProposalView } from '../views/listedProposalView.ts';
import { listObjects } from '../views/listObjects.ts';
import { packageView } from '../views/packageView.ts';
import { photoContext } from '../views/photoView.ts';
import { planningContextView } from '../views/planningContextView.ts';
import { planningEvsView } from '../views/planningEvsView.ts';
import { planView } from '../views/planView.ts';
import { taskView } from '../views/taskView.ts';
import { traceView } from '../views/traceView.ts';
import { tubeView } from '../views/tubeView.ts';
import { addPlan } from './addPlan.ts';
import { makeDemoRecords } from './makeDemoRecords.ts';

/**
 * Puts the designation in front of a tube's name, because the test needs it to tell which cable
 * the tube belongs to.
 */
const callCable = ({ cableDesignation }: MentionedCable) => cableDesignation ?? '';

/**
 * The second argument fills the store with demo records. The tests and the setup below work on
 * this same instance.
 */
const store = new Store(undefined, (files) => makeDemoRecords('', files));
const user = findDemoRecord(store.records.users, 'login', 'office');
/**
 * Projects without cables have no tubes to name. The list is made while the module loads, before
 * beforeAll runs, but it holds the project records themselves and not copies.
 */
const projects = [...store.records.projects.values()].filter(({ cables }) => cables.size > 0);

/** Adds a plan for the only cable in Birkenpark that runs from a POP straight to a cabinet. */
beforeAll(() => {
  const project = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  // The setup calls the change functions directly, so it has to supply the user, the time and the
  // source of ids itself.
  const change = { userId: user.id, at: store.now(), newId: randomUUID };
  const direct = findDemoRecord(project.cables, 'cableDesignation', 'C6');
  const plan = addPlan(project, change, {
    owner: { kind: 'Pop', id: findDemoRecord(project.pops, 'designation', 'P2').id },
    status: 'APPROVED',
    cables: [[direct, null]],
    splices: [{ source: [direct, 1], position: [findDemoRecord(project.evs, 'number', 2), 1, 'A'] }],
  });
  // The plan was given a single splice, so its first assignment is the one for C6.
  completeSplice(project, plan, found(plan.assignments[0]), change, { completed: true, version: 0 });
});

/** The names of tubes on each screen, list and export, made only from data that the client receives. */
const screens: Record<string, (project: ProjectRecord) => readonly (string | undefined)[]> = {
  'the page of a cable': (project) =>
    [...project.cables.values()].flatMap((record) => {
      // The view goes through the contract before a tube is named, so describeTube sees what a
      // client would see. Only the cable's name in front is taken from the record, as a mark for
      // the search.
      const cable = CableConnectionWithDrum.parse(cableView(store, project, record));
      return record.tubeIds.map((id) => {
        const tube = CableTube.parse(tubeView(record, found(project.tubes.get(id))));
        return `${nameCable(record)} · ${describeTube(tube, cable)}`;
      });
    }),
  'network planning': (project) =>
    [...project.cables.values()].flatMap((record) => {
      // The same cable reaches the client in two shapes, by itself and within the distribution at
      // its first end. Both have to lead to the same word.
      const cable = PlanningCable.parse(cableView(store, project, record));
      const { cable: distributed } = CableDistribution.parse(
        distributionView(project, record.ends[0].point.id, record),
      );
      // Tube 1 is enough here, since the expected word depends on the cable and not on the tube's
      // number.
      return [cable, distributed].map((reach) => `${nameCable(record)} · ${nameTube(1, reach)}`);
    }),
  'the plans of closures and POPs': (project) =>
    [...project.plans.values()].flatMap((record) => {
      const view = planView(store, project, record);
      const splices = record.assignments.map((splice) => assignmentView(store, project, record, splice));
      // The two kinds of plan have different contracts. A POP splice gives two texts for its one
      // source tube, from the assignment's label and from the plan's cables.
      if (record.ownerKind === 'Pop') {
        const { cables } = PopSplicePlan.parse(view);
        return splices.flatMap((splice) => {
          const { cable, sourceTube, ...rest } = PopSpliceAssignment.parse(splice);
          return [
            formatPopAssignmentLabel({ cable, sourceTube, ...rest }, 'Kassette', []),
            `${cable.cableDesignation} · ${namePlanTube(cables, sourceTube)}`,
          ];
        });
      }
      const { cables } = MuffeSplicePlan.parse(view);
      return splices.flatMap((splice) => {
        // Source and target can lie in different cables, so one splice may rightly show both
        // words.
        const { source, target } = MuffeSpliceAssignment.parse(splice);
        return [source, target].map((tube) => `${tube.cableLabel} · ${namePlanTube(cables, tube)}`);
      });
    }),
  'planning ranges of tubes': (project) =>
    [...project.plans.values()].flatMap((plan) =>
      PlanningContext.parse(planningContextView(project, plan)).cables.map(
        (cable) => `${cable.cableDesignation} · ${nameTube(1, cable)}`,
      ),
    ),
  'proposals and EVS': (project) => [
    ...[...project.proposals.values()].flatMap((proposal) => {
      // The second argument of nameProposedTube differs between source and target, yet the test
      // accepts only the word that the cable calls for. A proposal may come without a target tube.
      const { sourceTube, targetTube } = ListedProposal.parse(listedProposalView(project, proposal));
      return [
        nameProposedTube(sourceTube, 'hk', callCable),
        targetTube ? nameProposedTube(targetTube, 'bd', callCable) : '',
      ];
    }),
    ...[...project.evs.values()].flatMap((evs) =>
      EvsOccupancy.parse(planningEvsView(project, evs)).positions.flatMap(({ assignments }) =>
        assignments.map(({ sourceTube }) => nameProposedTube(sourceTube, 'hk', callCable)),
      ),
    ),
  ],
  'the list of splices': (project) =>
    [...project.plans.values()]
      .filter(({ status }) => status === 'APPROVED')
      .flatMap((plan) =>
        plan.assignments.flatMap((splice) => {
          // Only approved plans get this far, which includes the plan added in beforeAll. Each
          // splice gives two texts, one for the task and one for its target.
          const task = SpliceTask.parse(taskView(project, plan, splice));
          return [nameTask(task, []), nameTarget(task, [])];
        }),
      ),
  'field work': (project) => {
    // The package is read once per project. Its objects, snapshots and cables then serve all the
    // functions below, as they would on a device that works offline.
    const { objects, snapshots, cables, ...rest } = readPackage(project);
    return objects.flatMap((object) => {
      const snapshot = found(snapshots.find(({ id }) => id === object.id)).data;
      const model = buildMuffeSpliceModel({ task: object, snapshot, cables, fallbackCableLabel: '' });
      const work = describeRemainingWork({ objects, snapshots, cables, ...rest }, object);
      // Rows of the splice model count only for closures. Photo captions are taken twice, from the
      // client's photoScopes and from the server's photoContext, so that the two can't drift
      // apart.
      return [
        ...(object.assignments ?? []).map((splice) => describeSplice(splice, object.id, cables)),
        ...(object.kind === 'Muffe' ? model.allAssignments : []).flatMap((row) => [
          `${row.sourceCableLabel} · ${sourceTubeName(row)}`,
          `${row.targetCableLabel} · ${targetTubeName(row)}`,
        ]),
        ...work.items.map(({ context }) => context),
        ...listCommentScopes(object, snapshot, cables).map(({ label }) => label),
        ...photoScopes(object.kind, snapshot, object, cables).map(({ caption }) => caption),
        ...photoContext(store, project, object, null).scopes.map(({ caption }) => caption),
      ];
    });
  },
  'signal paths and the drawing of the network': (project) => [
    ...buildTopologyModel(readPackage(project)).evsPanels.flatMap(({ slots }) =>
      slots.flatMap(listSlotContent),
    ),
    ...[...project.kvz.keys()].flatMap((id) => {
      // With neither an assignment nor a tube given, the trace is asked for the cabinet alone.
      const whole = { assignmentId: null, tubeId: null };
      const trace = RouteTrace.parse(traceView(store, project, user, { kind: 'Kvz', id }, whole));
      // Steps that are not cables give undefined, which join later turns into an empty line.
      return trace.routes.flatMap(({ steps }) =>
        steps.map((step) => (step.type === 'CABLE' ? `${step.label} · ${nameTracedTube(step)}` : undefined)),
      );
    }),
  ],
  'the report': (project) => {
    // The period spans a hundred years, so the result doesn't hinge on the day on which the demo's
    // work was done.
    const period = ReportPeriod.parse({ dateFrom: '2000-01-01', dateTo: '2100-01-01', tz: 'Europe/Berlin' });
    const { muffen, pops } = PeriodReport.parse(makePeriodReport(store, project, period));
    const texts = { tFirst: translateFirst, locale: 'de-DE' };
    return [
      ...muffen.flatMap((muffe) => describeMuffe(muffe, texts).done),
      ...pops.flatMap((pop) => describePop(pop, texts)),
    ].map(writeLine);
  },
  'selection lists': (project) => listObjects(project, 'CableTube').map(({ label }) => label),
};

// Object.entries gives pairs of name and function, so each screen becomes a test of its own and
// its name fills the %s in the title.
it.each(Object.entries(screens))('%s: names each tube HK-Bd or Bd depending on its cable', (_, write) => {
  const names = projects.flatMap((project) => {
    const texts = write(project).join('\n');
    return [...project.cables.values()].flatMap((cable) => {
      const reaches = (kind: string) => cable.ends.some(({ point }) => point.kind === kind);
      // A cable from a closure to a cabinet has 'Bd' tubes. One from a POP straight to a cabinet
      // reaches both and has 'HK-Bd', as has a cable that reaches no cabinet.
      const word = reaches('Kvz') && !reaches('Pop') ? 'Bd' : 'HK-Bd';
      // The lookbehind keeps C6 from matching inside AC6, and the space required after the name
      // keeps it from matching C60. From 'C6 · HK-Bd 1' the group takes 'HK-Bd'. A text that
      // offers both words, 'Bd / HK-Bd', is taken whole and therefore equals neither expected
      // word.
      const given = texts.matchAll(
        new RegExp(`(?<!\\w)${nameCable(cable)}(?: ·)?\\s((?:Bd / )?(?:HK-)?Bd)\\b`, 'g'),
      );
      return [...given].map(([text, called]) => ({ text, called, word }));
    });
  });
  // Comparing the mismatches with an empty list makes a failure print the text, the word used and
  // the word expected.
  expect(names.filter(({ called, word }) => called !== word)).toEqual([]);
  // Without this check a screen that names no tubes would pass. Each screen has to show cables of
  // both sorts, taken over all projects.
  expect(new Set(names.map(({ word }) => word))).toEqual(new Set(['Bd', 'HK-Bd']));
});

function readPackage(project: ProjectRecord): OfflinePackage {
  return OfflinePackage.parse(packageView(store, project, user, undefined));
}
