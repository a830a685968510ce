import type { PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import type { CableLengthRow, CableLengthSave } from '../../editing/cableLengthEntry.ts';
import { MuffeCableLengthBar } from '../../editing/MuffeCableLengthBar.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { isHouseDistribution } from '../isHouseDistribution.ts';
import { CableMeters } from './CableMeters.tsx';
import { cableLabelFromObject } from './cableLabelFromObject.ts';
import { FieldChecks } from './FieldChecks.tsx';
import { HouseDropPanel } from './HouseDropPanel.tsx';
import { listChecklist, listDirections } from './listFieldChecks.ts';
import { lengthRequests } from './markerRequests.ts';
import type { BlockProps, ObjectWork } from './ObjectWork.ts';
import { RecordBadge } from './RecordBadge.tsx';
import { readCassetteChoice } from './readCassetteChoice.ts';
import { readRecordState } from './readRecordState.ts';

export function MuffeChecklistBlock(props: BlockProps) {
  const { work, writes, isBusy } = props;
  const { object, snapshot, stored } = work;
  const { t } = useTexts();
  const checks = listChecklist(object, snapshot, true);

  async function saveLength(save: CableLengthSave<PackageCableEnd>) {
    for (const request of lengthRequests(save)) await writes.queueFromDialog(request);
  }

  return (
    <>
      <section className="panel">
        <h2>{t('installationChecklist')}</h2>
        <FieldChecks {...props} checks={checks} />
        <MuffeCableLengthBar
          rows={listLengthRows(work)}
          drums={stored.cableDrums ?? []}
          disabled={isBusy}
          onSave={saveLength}
        />
        <CassetteChoice {...props} />
      </section>
      {isHouseDistribution(object, snapshot) && <HouseDropPanel work={work} withDrops />}
    </>
  );
}

export function MuffeDirections(props: BlockProps) {
  const { object, snapshot, stored } = props.work;
  const { t } = useTexts();
  if (isHouseDistribution(object, snapshot)) return <HouseDropPanel work={props.work} />;
  const checks = listDirections(object, snapshot, stored.cables);
  return (
    <>
      <section className="panel">
        <h2>{t('screenNav.muffeTiles.works')}</h2>
        {checks.length === 0 && <p className="soft">{t('ui339.empty')}</p>}
        <FieldChecks {...props} checks={checks} />
      </section>
      <CableMeters {...props} />
    </>
  );
}

const cassetteChoices = [
  { count: 6, title: 'materials.muffeCassettes.sixTitle', subtitle: 'materials.muffeCassettes.sixSub' },
  {
    count: 12,
    title: 'materials.muffeCassettes.twelveTitle',
    subtitle: 'materials.muffeCassettes.twelveSub',
  },
] as const;

/** One of the two sizes that a closure can have; a second tap takes the choice back. */
function CassetteChoice({ work, writes, isBusy }: BlockProps) {
  const { t } = useTexts();
  const { object, snapshot } = work;
  const chosen = readCassetteChoice(work);

  function choose(count: 6 | 12) {
    void writes.queueFieldWrite({
      operationType: 'MUFFE_CASSETTES',
      objectId: object.id,
      objectType: 'Muffe',
      payload: { installedCassettes: count === chosen ? null : count },
      baseVersion: snapshot.cassettesVersion ?? 0,
    });
  }

  return (
    <fieldset className="cassette-choice">
      <legend>
        {t('materials.muffeCassettes.heading')}
        <RecordBadge {...readRecordState(work, 'MUFFE_CASSETTES', object.id)} />
      </legend>
      {chosen === null && <small>{t('materials.muffeCassettes.requiredHint')}</small>}
      {cassetteChoices.map(({ count, title, subtitle }) => (
        <label key={count} className="check">
          <input
            type="checkbox"
            checked={count === chosen}
            disabled={isBusy}
            onChange={() => choose(count)}
          />
          <span>
            {t(title)}
            <small>{t(subtitle)}</small>
          </span>
        </label>
      ))}
    </fieldset>
  );
}

function listLengthRows({ object, remaining }: ObjectWork): CableLengthRow<PackageCableEnd>[] {
  return remaining.cables.map((cable) => {
    const { id, label, endpoints = [], rezizCount, cableDrumId, ends } = cable;
    const cableName = cleanLabel(label, cableLabelFromObject(cable, object.id));
    const [labelA, labelB] = [0, 1].map((side) => nameObject({ ...endpoints[side], kind: '' }));
    return {
      id,
      cableName,
      directionLabel: labelA && labelB ? `${labelA} → ${labelB}` : cableName,
      rezizCount: rezizCount ?? null,
      cableDrumId: cableDrumId ?? null,
      hasPendingOffline: ends.some(({ local }) => local),
      ends: ends.map((end) => ({ ...end, endpointLabel: end.side === 'A' ? labelA : labelB })),
    };
  });
}
