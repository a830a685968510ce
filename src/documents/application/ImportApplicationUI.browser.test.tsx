import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { type ApplicationItem, ApplicationItemsInput } from '../../core/contracts/importApplication.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeId, makeRun, plan } from '../recognition/recognitionFixtures.ts';
import ImportApplicationUI from './ImportApplicationUI.tsx';
import { itemFixture } from './itemFixture.ts';

const applicationId = makeId(9);
const button = (name: string) => page.getByRole('button', { name, exact: true });
const comment = page.getByLabelText('Prüfkommentar / Begründung').last();
const item = page.getByRole('button', { name: /^Schacht · S40/ });
const address = page.getByLabelText('Adresse');
const confirmItem = button('Geprüften Vorschlag bestätigen');

const document = { ...plan, title: 'Faserkonzept', documentVersion: 'B', isCurrent: true };
const run = makeRun(1);

/** Simulates a server with one import. Tests change `state` as colleagues would. */
function startImport(items: ApplicationItem[] = [itemFixture()]) {
  const state = { isPrepared: true, version: 4, status: 'DRAFT', items, safeKeys: [] as string[] };
  /** Each function answers one write. If it returns undefined, the default answer is sent. */
  const answers: (() => Response | Promise<Response> | undefined)[] = [];
  const refuse = (code: string) => Response.json({ code }, { status: 409 });

  function answerRead(to: string) {
    if (to.includes('/import-applications?')) {
      const past = { id: applicationId, createdAt: '', actor: { name: 'Nina' }, status: state.status };
      const list = state.isPrepared ? [{ ...past, jobId: run.id, errors: [] }] : [];
      return { items: list, total: list.length };
    }
    if (to.includes(`/import-applications/${applicationId}`)) {
      return {
        application: { version: state.version, status: state.status, appliedAt: null, result: null },
        ...{ selectedCount: 1, blocked: 0, stale: false, safeKeys: state.safeKeys, choices: [] },
        ...{ items: state.items.slice(0, 25), total: state.items.length },
      };
    }
    return to.includes('/analyses?') ? { items: [run], total: 1 } : { items: [], total: 0 };
  }

  const { sent } = renderWithServer(<ImportApplicationUI projectId="p" document={document} />, (to) => {
    if (to.startsWith('GET')) return answerRead(to);
    const own = answers.shift()?.();
    if (own) return own;
    if (to.endsWith('/preview')) {
      const counts = { selectedCount: 1, blocked: 0, skipped: 0 };
      return { version: state.version, token: 'seen', ...counts, items: [] };
    }
    const { version } = ApplicationItemsInput.parse(sent.at(-1)?.body);
    if (version !== state.version) return refuse('STALE_WRITE');
    state.version += 1;
    return { version: state.version };
  });
  return { state, sent, answers, refuse };
}

async function openImport() {
  await button('Dokument öffnen').click();
  await expect.element(item).toBeVisible();
}

it('prepares an import only once if the answer is lost', async () => {
  const { state, sent, answers } = startImport();
  state.isPrepared = false;
  await page.getByLabelText('Analyse auswählen').selectOptions(run.id);
  answers.push(() => {
    state.isPrepared = true;
    return new Response('', { status: 502 });
  });
  await button('Import vorbereiten').click();
  await expect.element(item).toBeVisible();
  expect(sent.map(({ body }) => body)).toEqual([{ jobId: run.id }]);
});

it('confirms safe items in slices, each with the version returned for the previous one, and stops at a refusal', async () => {
  const { state, sent, answers, refuse } = startImport();
  state.safeKeys = Array.from({ length: 250 }, (_, index) => makeId(index));
  await openImport();
  await expect.element(button('Sichere Objektvorschläge auswählen und bestätigen')).toBeDisabled();
  await comment.fill('ok');
  await expect.element(page.getByRole('checkbox')).toBeDisabled();
  await comment.fill('seen on the plan');
  await button('Sichere Objektvorschläge auswählen und bestätigen').click();
  await expect.poll(() => sent.length).toBe(3);
  const bodies = sent.map(({ body }) => ApplicationItemsInput.parse(body));
  expect(bodies.map(({ version, ids }) => [version, ids.length])).toEqual([
    [4, 100],
    [5, 100],
    [6, 50],
  ]);
  expect(bodies[2]).toMatchObject({ selected: true, confirmed: true, reason: 'seen on the plan' });

  answers.push(
    () => undefined,
    () => refuse('IMPORT_FIELDS_REQUIRED'),
  );
  await button('Sichere Objektvorschläge auswählen und bestätigen').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Pflichtfelder fehlen');
  expect(sent.length).toBe(5);
  await expect.element(page.getByText('Version 8 ·')).toBeVisible();
});

it('saves an item after a colleague has changed another one, but asks to reload if the same item has changed', async () => {
  const { state, sent } = startImport([
    itemFixture(),
    itemFixture({ id: makeId(2), fields: { number: 'S41' } }),
  ]);
  await openImport();
  await item.click();
  await address.fill('Uferweg 4');
  await comment.fill('seen on the plan');
  state.version = 9;
  state.items = [itemFixture(), itemFixture({ id: makeId(2), fields: { number: 'S42' } })];
  await confirmItem.click();
  await expect.element(address).not.toBeInTheDocument();
  expect(sent.map(({ body }) => ApplicationItemsInput.parse(body).version)).toEqual([4, 9]);

  await item.click();
  await address.fill('Uferweg 5');
  state.version = 11;
  state.items = [itemFixture({ fields: { number: 'S40', address: 'Ring 1' } })];
  await confirmItem.click();
  await button('Aktuelle Daten laden').click();
  await expect.element(address).toHaveValue('Uferweg 5');
  await expect.element(comment).toHaveValue('seen on the plan');
  // The form stays open although its item has left the list.
  state.items = [];
  await confirmItem.click();
  await expect.element(address).not.toBeInTheDocument();
  expect(sent.at(-1)?.body).toMatchObject({ version: 11, fields: { address: 'Uferweg 5' } });
});

it('stores items that are confirmed in a row one after the other, but replaces no colleague’s change', async () => {
  const ids = ['S40', 'S41', 'S42'];
  const { state, sent, answers } = startImport(ids.map((id) => itemFixture({ id, fields: { number: id } })));
  const confirm = async (id: string) => {
    await page.getByRole('button', { name: `Schacht · ${id}` }).click();
    await confirmItem.click();
  };
  /** The server needs time for the next write. Returns a function that ends it. */
  const delayNext = () => {
    const { promise, resolve } = Promise.withResolvers<Response>();
    answers.push(() => promise);
    return () => {
      state.version += 1;
      resolve(Response.json({ version: state.version }));
    };
  };
  const changeOtherItem = () => {
    state.version += 1;
    return undefined;
  };
  await openImport();
  await comment.fill('seen on the plan');
  const storeFirst = delayNext();
  await confirm('S40');
  await confirm('S41');
  await confirm('S42');
  // The list doesn't show yet that this item is confirmed.
  await confirm('S40');
  answers.push(() => undefined, changeOtherItem);
  state.items = state.items.with(0, itemFixture({ ...state.items[0], confirmed: true, selected: true }));
  storeFirst();
  await expect.element(address).not.toBeInTheDocument();
  expect(sent.at(-1)?.body).toMatchObject({ ids: ['S40'], version: 8 });
  expect(state.version).toBe(9);

  const storeNext = delayNext();
  await confirm('S40');
  await confirm('S41');
  changeOtherItem();
  state.items = state.items.map((one) => ({ ...one, fields: { ...one.fields, address: 'Ring 1' } }));
  storeNext();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Die Daten wurden inzwischen geändert');
  expect(sent.at(-1)?.body).toMatchObject({ ids: ['S41'], version: 9 });
});

it('opens no item while a preview is being created, which would close it', async () => {
  const { answers } = startImport();
  await openImport();
  const answer = Promise.withResolvers<Response>();
  answers.push(() => answer.promise);
  await button('Vorschau erstellen').click();
  await expect.element(item).toBeDisabled();
  answer.resolve(new Response('', { status: 400 }));
  await item.click();
  await expect.element(address).toBeVisible();
});

it('shows an import as applied if only the answer was lost', async () => {
  const { state, sent, answers } = startImport();
  await openImport();
  await button('Vorschau erstellen').click();
  await button('Import bestätigen').last().click();
  const apply = button('Bestätigten Import anwenden');
  await expect.element(apply).toBeDisabled();
  await page.getByRole('checkbox').click();
  answers.push(() => {
    state.status = 'APPLIED';
    return new Response('', { status: 502 });
  });
  await apply.click();
  await expect.element(button('Ergebnis')).toHaveAttribute('aria-current', 'step');
  expect(sent.at(-1)?.body).toEqual({ version: 4, token: 'seen', acknowledge: true });
});
