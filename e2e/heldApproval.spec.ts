import { createCable } from '../server/changes/createCable.ts';
import { openProposal } from '../server/changes/recordProposal.ts';
import { findDemoRecord } from '../server/findDemoRecord.ts';
import { found } from '../server/Refusal.ts';
import { findDraft } from '../server/records/findPlan.ts';
import { choose, expect, signIn, test } from './fixtures.ts';
import { layNetwork } from './layNetwork.ts';
import { approvePlan, pairTubes, reserveRest } from './planByClicks.ts';

test('guided planning explains what blocks an approval, links to it, and lists cables missing from the plan', {
  tag: '@network-planning',
}, async ({ page, server }) => {
  const { project, pop, muffe, kvz } = layNetwork(server, [{ name: 'KVz 1', activeGroups: [1] }]);
  const change = server.store.changeBy(findDemoRecord(server.store.records.users, 'login', 'office'));
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const [trunk, feeder] = [...project.cables.values()];
  const tubeId = (index: number) => found(trunk?.tubeIds[index]);

  await signIn(page, 'office');
  const guided = `/projects/${project.id}/splice-planning`;
  await page.goto(`${guided}/muffen/${muffe.id}`);
  await button(/KVz 1 /).click();
  await choose(page, 'Hauptkabel', 'PoP Erle');
  await pairTubes(page, 'HK-Bd 1');
  await button('Plan speichern').click();
  await expect(page.getByText(/^Der Entwurf ist gespeichert. Ordnen Sie/)).toBeVisible();
  await reserveRest(page);
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();

  const pair = { kind: 'PAIR', sourceTubeId: tubeId(3), targetTubeId: found(feeder?.tubeIds[3]) } as const;
  const proposal = { ...openProposal(found(findDraft(project, muffe.id)), change), ...pair };
  project.proposals.set(proposal.id, proposal);
  await page.reload();
  await expect(page.getByText('Offene EVS-Quellvorschläge müssen zuerst geklärt werden.')).toBeVisible();
  await expect(page.getByText(/^Der Entwurf ist gespeichert. Ordnen Sie/)).toBeHidden();
  await expect(button('Plan freigeben')).toBeHidden();
  await page.getByRole('link', { name: 'Erweiterter Editor / Revision' }).click();
  await page.getByLabel('Prüfkommentar / Begründung').first().fill('steht nur im alten Plan');
  await button('Ablehnen').click();
  await expect(page.getByText('Verworfen')).toBeVisible();
  await page.goBack();
  await approvePlan(page);

  const point = { kind: 'Kvz', id: found(kvz[0]).id } as const;
  const construction = { rezizCount: 96, fibersPerTube: 12 };
  const here = { kind: 'Muffe', id: muffe.id } as const;
  createCable(project, change, { a: here, b: point, lineIdentifier: 'VK 2', construction });
  await page.reload();
  const leftOut = page.getByRole('status').filter({ hasText: 'Im Plan fehlt noch' });
  await expect(leftOut.getByRole('listitem')).toHaveText([/^VK 2 .*→ KVz 1 · Erlenweg 1/]);

  await page.goto(`${guided}/popEvs/${pop.id}`);
  await choose(page, 'Physisches Kabel', 'M1');
  await page.getByRole('checkbox', { name: 'HK-Bd 1' }).check();
  await button('Weiter — EVS auswählen').click();
  await page.getByRole('checkbox', { name: 'EVS 1 ' }).check();
  await button('Zuordnung prüfen').click();
  await button('Plan speichern').click();
  await expect(button('Plan freigeben')).toBeVisible();
  createCable(project, change, {
    a: { kind: 'Pop', id: pop.id },
    b: here,
    lineIdentifier: 'HK 2',
    construction,
  });
  await page.reload();
  await expect(leftOut.getByRole('listitem')).toHaveText([/^HK 2 .*→ S1 · M1/]);
});
