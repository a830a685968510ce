import { readFileSync } from 'node:fs';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { loseSession, signInAgain } from './changeUser.ts';
import { expect, signIn, test } from './fixtures.ts';

test.use({ serviceWorkers: 'allow', permissions: ['geolocation'] });

for (const next of ['crew1', 'crew3'] as const) {
  test(`an unsaved photo survives the end of the session, but only for its user: ${next}`, {
    tag: '@photos',
  }, async ({ page, context, server }) => {
    const project = findDemoRecord(server.store.records.projects, 'name', 'Auenviertel');
    const cable = findDemoRecord(project.cables, 'lineIdentifier', 'L-14');
    const kvz = findDemoRecord(project.kvz, 'id', cable.ends[1].point.id);
    const address = `/projects/${project.id}/cables/${cable.id}`;
    const comment = page.getByRole('textbox', { name: 'Kommentar (optional)' });
    const picture = page.locator('.photo-composer').getByRole('figure');
    const caption = page.getByRole('checkbox', { name: 'Informationszeile unter dem Foto' });

    await context.setGeolocation({ latitude: 52.5, longitude: 13.4, accuracy: 7 });
    await signIn(page, 'crew1');
    await expect(page.getByText(/^Offline (teilweise )?vorbereitet/)).toBeVisible({ timeout: 30_000 });
    await page.goto(address);
    await page.getByRole('button', { name: 'Fotos anzeigen / hinzufügen' }).click();
    await page.getByRole('button', { name: 'Foto hinzufügen' }).click();
    const opening = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Foto aufnehmen' }).click();
    const camera = await opening;
    // The session ends while the camera is open.
    await loseSession({ server }, page, 'crew1');
    // Passed as a new file, since an older one would keep its own time, to which the measured position doesn't belong.
    const buffer = readFileSync('server/demo/photos/cabinet.jpg');
    await camera.setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
    await signInAgain(page, 'crew1');

    await expect(picture).toBeVisible();
    await page.getByRole('button', { name: kvz.number }).click();
    await page.getByRole('button', { name: 'Standort zu diesem Foto hinzufügen' }).click();
    await expect(picture).toContainText('52.500000, 13.400000');
    await caption.uncheck();
    await comment.fill('Der Deckel klemmt');

    await loseSession({ server }, page, 'crew1');
    await signInAgain(page, next);
    if (next !== 'crew1') {
      await expect(page).toHaveURL(/home$/);
      // Without a reload, which would discard all drafts.
      await page.evaluate((to) => {
        history.pushState({}, '', to);
        dispatchEvent(new PopStateEvent('popstate'));
      }, address);
      await expect(page.getByRole('button', { name: 'Fotos anzeigen / hinzufügen' })).toBeVisible();
      await expect(comment).toBeHidden();
      return;
    }
    await expect(comment).toHaveValue('Der Deckel klemmt');
    await expect(caption).not.toBeChecked();
    await page.getByRole('button', { name: 'Foto sicher speichern' }).click();
    await expect
      .poll(() => [...project.photos.values()].filter((photo) => photo.comment === 'Der Deckel klemmt'))
      .toMatchObject([{ objectId: kvz.id, gps: { latitude: 52.5 }, watermarkVersion: 0 }]);
  });
}
