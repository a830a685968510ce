/*
 * Lists writes on splice plans of closures, POPs and cabinets, together with splicing progress and
 * map coordinates, for browser tests. Unlike ordinary form entries, many of these depend on what a
 * plan already contains, so they have a `reset` that changes the server's records directly and
 * gives the write a known start. The page is then opened, filled and sent through the other
 * callbacks, and the result is read from the plan as it is shown. The `reset` functions take
 * records and not a page, so they must run before the page shows the plan.
 */
import type { Locator, Page } from '@playwright/test';
import { findDemoRecord } from '../../server/findDemoRecord.ts';
import { found } from '../../server/Refusal.ts';
import { findDraft } from '../../server/records/findPlan.ts';
import type { Records } from '../../server/Store.ts';
import { choose, expect } from '../fixtures.ts';
import type { OnlineWrite } from './OnlineWrite.ts';

const PARK = '/projects/Birkenpark';
const MUFFE_PLAN = `${PARK}/network-planning/muffen/draft/plan`;
const POP_PLAN = `${PARK}/network-planning/popEvs/draft/plan?plan=draft`;

/**
 * Takes a page or a part of it. Several forms here have a button or field of the same name, so the
 * search often has to stay within one form.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true });
/**
 * Compares the whole text of the section's own summary. The `>` excludes headings of nested
 * sections, which would otherwise make the outer section match as well. The heading goes into the
 * selector between double quotes, so it can't contain any itself.
 */
const fold = (place: Page | Locator, heading: string) =>
  place.locator(`details:has(> summary:text-is("${heading}"))`);
/**
 * Sections can be nested, so the first summary is the one that belongs to this section. The click
 * toggles it, and thus closes it if it is open.
 */
const unfold = (place: Page | Locator, heading: string) =>
  fold(place, heading).locator('summary').first().click();

/**
 * Returns a number from 1 to 5 for the last letter of `word`. Some cables only have four tubes, so number 5 is only
 * entered, not sent.
 */
const turnOf = (word: string) => 1 + 'abcde'.indexOf(word.slice(-1).replace('k', 'd'));

/**
 * Looks the project up again on each call, so it works with whatever records it is given.
 */
const parkOf = ({ projects }: Records) => findDemoRecord(projects, 'name', 'Birkenpark');

/** Removes all splices and reserves from the draft of closure M2, and all but its first two cables. */
function emptyMuffePlan(records: Records): void {
  // The splice entry chooses C4 and C5, and the cable entry adds C7. The two cables that are kept
  // therefore have to fit both: C5 needs to be in the plan and C7 must not be.
  const park = parkOf(records);
  const draft = found(findDraft(park, findDemoRecord(park.muffen, 'designation', 'M2').id));
  // Changes the draft itself instead of replacing it, so it keeps its id and other fields. `slice`
  // makes a new array, and a draft with fewer than two cables keeps what it has.
  Object.assign(draft, { assignments: [], reserves: [], cables: draft.cables.slice(0, 2) });
}

/** Removes all splices and reserves from the draft of P1, which then only contains cable C1. */
function emptyPopPlan(records: Records): void {
  const park = parkOf(records);
  const draft = found(findDraft(park, findDemoRecord(park.pops, 'designation', 'P1').id));
  const { id: cableId } = findDemoRecord(park.cables, 'cableDesignation', 'C1');
  // Replaces the cables instead of shortening the list, so C1 is in the plan even if it wasn't
  // before. Its role is left open with `null`.
  Object.assign(draft, { assignments: [], reserves: [], cables: [{ cableId, role: null }] });
}

/** Removes all plans of P2. */
function forgetPopPlan(records: Records): void {
  const park = parkOf(records);
  const { id } = findDemoRecord(park.pops, 'designation', 'P2');
  // Deleting the entry that has just been visited doesn't disturb the iteration of a Map, so no
  // copy is needed. Plans of other owners stay, whatever the status of those removed.
  for (const plan of park.plans.values()) if (plan.ownerId === id) park.plans.delete(plan.id);
}

/**
 * Recognised by a field that it contains, because the forms for splices have a 'Beschreibung' too.
 * Its visibility also serves as the sign that a plan exists.
 */
const noteForm = (page: Page) => page.locator('form').filter({ has: page.getByLabel('Alle enthaltenen') });
const note = (page: Page) => noteForm(page).getByLabel('Beschreibung');

/**
 * The notes of both kinds of plan work alike, so their entries spread this object and add only a
 * name, an address and a request. `as const` keeps the literal types of `changed` and `login`,
 * which would otherwise widen to `string`.
 */
const planNote = {
  changed: 'fibre',
  login: 'office',
  prepare: (page: Page, word: string) => note(page).fill(word),
  press: (page: Page) => button(noteForm(page), 'Speichern').click(),
  // Looks for the message within the form, so a message from another part of the page doesn't
  // count.
  expectStored: (page: Page) =>
    expect(noteForm(page).getByRole('status')).toHaveText('Änderungen gespeichert.'),
  expectKept: (page: Page, word: string) => expect(note(page)).toHaveValue(word),
} as const;

/**
 * Finds a cable by its delete button, whose exact name tells C1 from C10. The text of the whole
 * item can then be checked for its number of splices or reserves.
 */
const plannedCable = (page: Page, name: string) =>
  fold(page, 'Kabel und Rollen im Plan')
    .getByRole('listitem')
    .filter({ has: button(page, `Löschen: ${name}`) });

const pairForm = (page: Page) => fold(page, 'Tuben zuordnen');
const popForm = (page: Page) => fold(page, 'HK-Bd zu EVS zuordnen');
const reason = (page: Page) => page.getByLabel('Prüfkommentar / Begründung');
/**
 * Takes the first match, as the label may occur for more than one reserve.
 */
const reserveReason = (page: Page) => page.getByLabel('Grund für die technische Änderung').first();

export const planningWrites: readonly OnlineWrite[] = [
  {
    name: 'a planned closure',
    changed: 'plannedObject',
    login: 'office',
    address: `${PARK}/network-planning/muffen/new`,
    request: /^POST .*\/manual\/muffen$/,
    async prepare(page, word) {
      await page.getByLabel('Adresse').fill(`Neuweg ${word}`);
      await page.getByLabel('Muffenbezeichnung').fill(word);
    },
    press: (page) => button(page, 'Speichern').click(),
    // The new address is the only sign of success checked here.
    expectStored: (page) => expect(page).toHaveURL(/created\/muffen/),
    expectKept: (page, word) => expect(page.getByLabel('Adresse')).toHaveValue(`Neuweg ${word}`),
  },
  {
    ...planNote,
    name: 'the note of a closure’s plan',
    address: MUFFE_PLAN,
    request: /^PATCH .*\/splice-plans\/[^/]+$/,
  },
  {
    ...planNote,
    name: 'the note of a POP’s plan',
    address: POP_PLAN,
    request: /^PATCH .*\/pop-splice-plans\/[^/]+$/,
  },
  {
    name: 'a splice in a closure’s plan',
    changed: 'fibre',
    login: 'office',
    address: MUFFE_PLAN,
    request: /^POST .*\/splice-plans\/[^/]+\/assignments$/,
    reset: emptyMuffePlan,
    // Fills both ends in the same way, and at each one the cable is chosen before its tube.
    // `turnOf` gives both ends the same tube: "b" selects the option starting with 2 for C4 and
    // for C5.
    async prepare(page, word) {
      for (const [side, cable] of [
        ['Ankommend', 'C4'],
        ['Abgehend', 'C5'],
      ] as const) {
        const end = pairForm(page).getByRole('group', { name: side });
        await choose(end, 'Physisches Kabel', cable);
        await choose(end, 'Tube', `${turnOf(word)} · 12F`);
      }
      await pairForm(page).getByLabel('Beschreibung').fill(word);
    },
    // Changes only the description and leaves the chosen cables and tubes as they are.
    typeOn: (page, word) => pairForm(page).getByLabel('Beschreibung').fill(word),
    press: (page) => button(pairForm(page), 'Tuben zuordnen').click(),
    // The count is right only if the plan had no splices before, which `emptyMuffePlan` provides.
    expectStored: (page) => expect(plannedCable(page, 'C5')).toContainText('1 zugeordnet'),
    expectKept: (page, word) => expect(pairForm(page).getByLabel('Beschreibung')).toHaveValue(word),
  },
  {
    name: 'a cable in a closure’s plan',
    changed: 'fibre',
    login: 'office',
    address: MUFFE_PLAN,
    request: /^PUT .*\/splice-plans\/[^/]+\/cables\/[^/]+$/,
    reset: emptyMuffePlan,
    // Ignores `word`, as C7 is added each time. It can be added again because `reset` shortens the
    // list of cables.
    async prepare(page) {
      const cables = fold(page, 'Kabel und Rollen im Plan');
      await choose(cables, 'Physisches Kabel', 'C7');
      await choose(cables, 'Rolle', 'Abgehend');
    },
    press: (page) => button(page, 'Kabel in Plan aufnehmen').click(),
    expectStored: (page) => expect(plannedCable(page, 'C7')).toBeVisible(),
  },
  {
    name: 'a dismissed splice proposal',
    changed: 'correction',
    login: 'office',
    address: MUFFE_PLAN,
    request: /^POST .*\/review-pair$/,
    // Each attempt dismisses the same proposal, so those that were dismissed before are opened
    // again. Only proposals of kind PAIR are affected, and other states are left alone.
    reset(records) {
      emptyMuffePlan(records);
      for (const proposal of parkOf(records).proposals.values()) {
        if (proposal.kind === 'PAIR' && proposal.state === 'DISMISSED') proposal.state = 'OPEN';
      }
    },
    prepare: (page, word) => reason(page).fill(word),
    // The text names both ends of the proposal, so the click goes to that card and not to another
    // one with the same button.
    press: (page) =>
      button(page.getByRole('article').filter({ hasText: 'C4 · HK-Bd 2 → C7' }), 'Ablehnen').click(),
    expectStored: (page) =>
      expect(page.getByRole('article').filter({ hasText: 'C4 · HK-Bd 2 → C7' })).toContainText('Verworfen'),
    expectKept: (page, word) => expect(reason(page)).toHaveValue(word),
  },
  {
    name: 'a splice in a POP’s plan',
    changed: 'fibre',
    login: 'office',
    address: POP_PLAN,
    request: /^POST .*\/pop-splice-plans\/[^/]+\/assignments$/,
    reset: emptyPopPlan,
    // As in a closure's plan, the cable comes first. "a" takes 'HK-Bd 1' and "c" 'HK-Bd 3'; the
    // EVS isn't chosen here.
    async prepare(page, word) {
      await choose(popForm(page), 'Physisches Kabel', 'C1');
      await choose(popForm(page), 'HK-Bd', `HK-Bd ${turnOf(word)}`);
      await popForm(page).getByLabel('Beschreibung').fill(word);
    },
    press: (page) => button(popForm(page), 'Speichern').click(),
    expectStored: (page) => expect(plannedCable(page, 'C1')).toContainText('1 zugeordnet'),
    expectKept: (page, word) => expect(popForm(page).getByLabel('Beschreibung')).toHaveValue(word),
  },
  {
    name: 'a reserve in a POP’s plan',
    changed: 'fibre',
    login: 'office',
    address: POP_PLAN,
    request: /^POST .*\/pop-splice-plans\/[^/]+\/reserves$/,
    reset: emptyPopPlan,
    // The reserve section lies inside the item of the cable, so it is looked for there and opened
    // before its boxes can be ticked.
    async prepare(page) {
      await unfold(plannedCable(page, 'C1'), 'Reserve an diesem PoP-Ende');
      await plannedCable(page, 'C1').getByRole('checkbox', { name: 'HK-Bd 9' }).check();
    },
    // The label includes the number of ticked tubes. As the name has to match exactly, the button
    // is found only while exactly one is ticked.
    press: (page) => button(page, 'Ausgewählte Tuben explizit als Reserve speichern (1)').click(),
    expectStored: (page) => expect(plannedCable(page, 'C1')).toContainText('1 Reserve'),
  },
  {
    name: 'a cable removed from a POP’s plan',
    changed: 'fibre',
    login: 'office',
    address: POP_PLAN,
    request: /^DELETE .*\/pop-splice-plans\/[^/]+\/cables\/[^/]+$/,
    reset: emptyPopPlan,
    press: (page) => button(page, 'Löschen: C1').click(),
    // The item disappears together with its delete button. `emptyPopPlan` puts C1 back before
    // another attempt.
    expectStored: (page) => expect(plannedCable(page, 'C1')).toHaveCount(0),
  },
  {
    name: 'the first draft for a POP',
    changed: 'fibre',
    login: 'office',
    address: `${PARK}/network-planning/popEvs/P2/plan`,
    request: /^POST .*\/pops\/[^/]+\/splice-plans$/,
    reset: forgetPopPlan,
    press: (page) => button(page, 'Planentwurf anlegen').click(),
    // The form for the note belongs to a plan, so it shows that the draft has been created.
    expectStored: (page) => expect(noteForm(page)).toBeVisible(),
  },
  {
    name: 'a withdrawn plan of a POP',
    changed: 'fibre',
    login: 'office',
    address: `${PARK}/pops/draft/splice-plan`,
    request: /^POST .*\/pop-splice-plans\/[^/]+\/withdraw$/,
    // There has to be an approved plan to withdraw. Plans of P1 with the status SUPERSEDED become
    // APPROVED again; its drafts and the plans of other owners stay as they are.
    reset(records) {
      const park = parkOf(records);
      const { id } = findDemoRecord(park.pops, 'designation', 'P1');
      for (const plan of park.plans.values()) {
        if (plan.ownerId === id && plan.status === 'SUPERSEDED') plan.status = 'APPROVED';
      }
    },
    // Only opens the confirmation. The request is sent by the click in `press`.
    prepare: (page) => button(page, 'Aktiven Plan zurückziehen').click(),
    press: (page) => button(page, 'Bestätigen').click(),
    // Goes through both clicks again, so it needs a page on which the confirmation is closed.
    async pressAgain(page) {
      await button(page, 'Aktiven Plan zurückziehen').click();
      await button(page, 'Bestätigen').click();
    },
    expectStored: (page) => expect(button(page, 'Aktiven Plan zurückziehen')).toHaveCount(0),
  },
  {
    name: 'an automatic EVS distribution',
    changed: 'fibre',
    login: 'office',
    address: `${PARK}/network-planning/advanced/simple/popEvs/draft`,
    request: /^POST .*\/pop-splice-plans\/[^/]+\/auto-assign\/save$/,
    reset: emptyPopPlan,
    async prepare(page) {
      const evs = page.locator('section').filter({ hasText: 'EVS automatisch verteilen' });
      await choose(evs, 'Physisches Kabel', 'M1');
      // The exact name is needed, as 'HK-Bd 1' is also the start of 'HK-Bd 10'.
      await evs.getByRole('checkbox', { name: 'HK-Bd 1', exact: true }).check();
      await button(evs, 'EVS automatisch verteilen').click();
    },
    press: (page) => button(page, 'Entwurf speichern').first().click(),
    // Counts the stored splices, which gives 1 because the draft was emptied and a single tube was
    // ticked.
    expectStored: (page) => expect(page.getByText('1 gespeicherte Zuordnungen')).toBeVisible(),
  },
  {
    name: 'the guided plan of a closure',
    changed: 'fibre',
    login: 'office',
    address: `${PARK}/splice-planning/muffen/draft`,
    request: /^POST .*\/planning-workspace\/MUFFE\/[^/]+\/save$/,
    reset: emptyMuffePlan,
    // The order matters: the marking as reserve is chosen first, then the tube, and only the last
    // click takes the selection over into the plan. "a" ticks 'HK-Bd 1' and "d" 'HK-Bd 4'.
    async prepare(page, word) {
      await button(page, 'Als Reserve markieren').click();
      await page
        .getByRole('checkbox', { name: `HK-Bd ${turnOf(word)}` })
        .first()
        .check();
      await button(page, 'Auswahl übernehmen').click();
    },
    press: (page) => button(page, 'Plan speichern').click(),
    expectStored: (page) => expect(page.getByText('Plan gespeichert')).toBeVisible(),
    // The selection contains no text, so its size stands in for `word`.
    expectKept: (page) => expect(page.getByText('Als Reserve ausgewählt: 1 Gruppen')).toBeVisible(),
  },
  {
    name: 'the guided plan of a POP',
    changed: 'fibre',
    login: 'office',
    address: `${PARK}/splice-planning/popEvs/P2`,
    request: /^POST .*\/planning-workspace\/POP\/[^/]+\/save$/,
    reset: forgetPopPlan,
    // Goes through the steps of the guide: cable and tube, then EVS, then the check. Index 1 is
    // the second option in the list. The final wait makes sure that the plan is ready to be saved.
    async prepare(page) {
      await page.getByLabel('Physisches Kabel').selectOption({ index: 1 });
      await page.getByRole('checkbox', { name: 'Bd 1' }).check();
      await button(page, 'Weiter — EVS auswählen').click();
      await page.getByRole('checkbox', { name: 'EVS 2 ' }).check();
      await button(page, 'Zuordnung prüfen').click();
      await expect(button(page, 'Plan speichern')).toBeVisible();
    },
    press: (page) => button(page, 'Plan speichern').click(),
    expectStored: (page) => expect(page.getByText('Plan gespeichert')).toBeVisible(),
    // Goes back two steps, from the check to the choice of tubes, and ticks another one there.
    // Further input is only possible in that step.
    async typeOn(page) {
      const back = button(page.locator('.pop-step'), 'Zurück');
      await back.click();
      await back.click();
      await page.getByRole('checkbox', { name: 'Bd 2' }).check();
    },
    // Accepts two states: the last step, if nothing was entered afterwards, or the first step with
    // 'Bd 2' ticked, which is where `typeOn` ends.
    expectKept: (page) =>
      expect(
        button(page, 'Plan speichern').or(page.getByRole('checkbox', { name: 'Bd 2', checked: true })),
      ).toBeVisible(),
  },
  {
    name: 'the tubes used by a cabinet',
    changed: 'fibre',
    login: 'office',
    // The tubes of this cabinet have no splices yet.
    address: `${PARK}/splice-planning/kvz/102`,
    request: /^PATCH .*\/kvz-plan$/,
    // `click()` flips the box whatever its state, so there is a change to save even if the tube
    // was ticked before. `check()` would do nothing then.
    prepare: (page, word) => page.getByRole('checkbox', { name: `Bd ${turnOf(word)}` }).click(),
    press: (page) => button(page, 'Speichern').click(),
    expectStored: (page) => expect(page.getByText('Plan gespeichert')).toBeVisible(),
  },
  {
    name: 'a reserve assigned to a new cabinet',
    changed: 'splicePlan',
    login: 'office',
    address: './kvz/*/allocate/M1/VK',
    request: /^POST .*\/reserve-allocation\/confirm$/,
    // The plan has to be checked before the change can be confirmed, and the cable and the reason
    // have to be entered before that.
    async prepare(page, word) {
      await page.getByRole('combobox').first().selectOption({ index: 1 });
      await reserveReason(page).fill(word);
      await button(page, 'Spleißplan prüfen').click();
    },
    press: (page) => button(page, 'Änderungen bestätigen').click(),
    // The `$` matters: the address has to end with the closure's id, so its subpages don't count.
    expectStored: (page) => expect(page).toHaveURL(/\/muffen\/[^/]+$/),
    expectKept: (page, word) => expect(reserveReason(page)).toHaveValue(word),
  },
  {
    name: 'a splice completed by the office',
    changed: 'fibre',
    login: 'office',
    address: './muffen/M1/splice-map?onlineDetails=1',
    request: /^PATCH .*\/splice-assignments\/[^/]+\/progress$/,
    press: (page, word) => spliceBox(page, word).click(),
    // Waits until the box can be used again before it looks at the tick, so that a tick shown
    // during the request isn't taken as stored.
    async expectStored(page, word) {
      await expect(spliceBox(page, word)).toBeEnabled();
      await expect(spliceBox(page, word)).toBeChecked();
    },
  },
  {
    name: 'a splice completed by a crew',
    changed: 'spliceWork',
    login: 'crew1',
    address: './splices/open?onlineDetails=1',
    request: /^PATCH .*\/splice-assignments\/[^/]+\/progress$/,
    prepare: (page, word) => page.getByLabel('Arbeitskommentar').fill(word),
    // The first click only asks for a confirmation, and the second one sends the request.
    async press(page) {
      await button(page, 'Rohr als gespleißt markieren').click();
      await button(page, 'Bestätigen').click();
    },
    // Expects the confirmation to be still open, so the first click of `press` isn't repeated.
    pressAgain: (page) => button(page, 'Bestätigen').click(),
    // Closes the confirmation first, to get back to the comment, and then replaces its text.
    async typeOn(page, word) {
      await button(page, 'Abbrechen').click();
      await page.getByLabel('Arbeitskommentar').fill(word);
    },
    expectStored: (page) => expect(page.getByLabel('Arbeitskommentar')).toHaveCount(0),
    expectKept: (page, word) => expect(page.getByLabel('Arbeitskommentar')).toHaveValue(word),
  },
  {
    name: 'the coordinates of a cabinet',
    changed: 'coordinates',
    login: 'office',
    address: './map',
    request: /^PATCH .*\/map\/coordinates\/Kvz\/[^/]+$/,
    open: (page) => button(mapCard(page), 'Koordinaten eingeben').click(),
    // Entered with a decimal comma, but shown on the card with a point: "a" types '52,601' and
    // `expectStored` looks for '52.601'.
    prepare: (page, word) => page.getByLabel('Breitengrad').fill(`52,60${turnOf(word)}`),
    press: (page) => button(page, 'Speichern').click(),
    expectStored: (page, word) => expect(mapCard(page)).toContainText(`52.60${turnOf(word)}`),
    expectKept: (page, word) => expect(page.getByLabel('Breitengrad')).toHaveValue(`52,60${turnOf(word)}`),
  },
];

/** Skips the first two splices, which are already done. */
const spliceBox = (page: Page, word: string) =>
  page.getByRole('checkbox', { name: 'Spleißung ausgeführt' }).nth(1 + turnOf(word));
/**
 * The exact heading keeps the card of KVz 1 apart from that of KVz 10.
 */
const mapCard = (page: Page) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name: 'KVz 1', exact: true }) });
