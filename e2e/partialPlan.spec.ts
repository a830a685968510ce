import { copyFile, writeFile } from 'node:fs/promises';
import { found } from '../server/Refusal.ts';
import { TestClient } from '../server/TestClient.ts';
import { choose, expect, signIn, test } from './fixtures.ts';

test(
  'a half-finished plan is read in part and reviewed together with a colleague, without creating a project',
  {
    tag: '@project-import',
  },
  async ({ page, server }, testInfo) => {
    const { projects, imports } = server.store.records;
    const projectCount = projects.size;
    const colleague = await TestClient.signedIn(server.address, 'office2');
    const button = (name: string) => page.getByRole('button', { name, exact: true });

    await signIn(page, 'office');
    await page.goto('/projects/import');
    await button('PDF (.pdf)').click();
    const file = testInfo.outputPath('Entwurf-Ahornhof.pdf');
    await writeFile(file, 'still being saved');
    await page.locator('input[type=file]').setInputFiles(file);
    await copyFile('samples/Entwurf-Ahornhof.pdf', file);
    await button('PDF analysieren & prüfen').click();
    // Browsers refuse to read a file that has changed since it was chosen.
    await expect(page.getByRole('alert')).toHaveText('Bitte wählen Sie zuerst eine Datei aus.');
    await page.locator('input[type=file]').setInputFiles(file);
    await button('PDF analysieren & prüfen').click();
    await expect(page.getByRole('heading', { name: 'PDF teilweise gelesen' })).toBeVisible();
    const draft = found([...imports.values()].at(-1));
    await expect(page).toHaveURL(`/projects/import/${draft.id}`);

    // A colleague's decision in the meantime must not discard typed input.
    const nodes = page.getByRole('region', { name: 'PoP/MFG-Knoten prüfen' });
    await nodes.getByLabel('Adresse').fill('Ahornweg 1a');
    const path = `/project-imports/${draft.id}`;
    const { body: read } = await colleague.get(path);
    const rejection = { connectionId: 'pop-m1', decision: 'REJECT' };
    const state = { expectedRevision: read.reviewRevision, expectedHash: read.modelHash };
    const answer = await colleague.send('POST', `${path}/recognition-review`, { ...state, ...rejection });
    expect(answer.status).toBe(200);
    await nodes.getByRole('button', { name: 'Bestätigen' }).click();
    await expect(page.getByText(/^Der Entwurf wurde zwischenzeitlich geändert/)).toBeInViewport();
    await nodes.getByRole('button', { name: 'Bestätigen' }).click();
    await expect(nodes.getByText('Vom Administrator bestätigt')).toBeVisible();

    await nodes.getByText(/^Nicht zugeordnete/).click();
    await choose(nodes, 'Mit Knoten verknüpfen', 'PoP-03');
    await nodes.getByRole('button', { name: 'Verknüpfung bestätigen' }).click();

    const connection = page.getByRole('article').filter({ hasText: 'M1 → KVz' });
    await choose(connection, 'Zielobjekt korrigieren', 'KVz 301');
    await choose(connection, 'Kabel der Verbindung', 'VK 301');
    await connection.getByRole('button', { name: 'Korrigieren' }).click();
    await expect(connection.getByRole('heading')).toContainText('M1 → KVz 301');
    await expect(page.getByText('Physische Verbindungen sind nicht bestätigt.')).toBeHidden();

    // The link opens the PDF file itself, outside the application.
    const link = connection.getByRole('link', { name: 'PDF-Quellseite öffnen' });
    const source = await page.request.get(found(await link.getAttribute('href')));
    expect(source.headers()['content-type']).toBe('application/pdf');

    await page.reload();
    await expect(nodes.getByLabel('Adresse')).toHaveValue('Ahornweg 1a');
    await expect(page.getByRole('article').filter({ hasText: 'Abgelehnt' })).toContainText('PoP-03 → M1');
    expect(draft.changes).toHaveLength(4);

    // Cancelling the import closes it and discards typed input without another question.
    await nodes.getByLabel('Adresse').fill('Ahornweg 2');
    const row = page.getByRole('listitem').filter({ hasText: 'Entwurf-Ahornhof.pdf' });
    await row.getByRole('button', { name: 'Import abbrechen' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Bestätigen' }).click();
    await expect(page).toHaveURL('/projects/import');
    await expect(nodes).toBeHidden();
    await expect(page.getByRole('dialog')).toBeHidden();
    expect(draft.status).toBe('CANCELLED');
    expect(projects.size).toBe(projectCount);
  },
);
