import type { PackageCable, PackageCableEnd } from '../../core/contracts/offlinePackage.ts';
import { nameCableFromObject } from '../../core/display/cableLabelFromObject.ts';
import type { CableLengthRow, CableLengthSave } from '../../editing/cables/cableLengthEntry.ts';
import { describeLengthRow } from '../../editing/cables/describeLengthRow.ts';
import { MuffeCableLengthBar } from '../../editing/cables/MuffeCableLengthBar.tsx';
import { HouseDropPanel } from '../../editing/HouseDropPanel.tsx';
import { MuffeCassetteChoice } from '../../editing/pickers/MuffeCassetteChoice.tsx';
import { RecordBadge } from '../../offline/ui/RecordBadge.tsx';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { translate } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CableMeters } from './CableMeters.tsx';
import { FieldChecks } from './FieldChecks.tsx';
import { listChecklist, listDirections } from './listFieldChecks.ts';
import { lengthRequests } from './markerRequests.ts';
import type { BlockProps, ObjectWork } from './ObjectWork.ts';
import { readCassetteChoice } from './readCassetteChoice.ts';
import { readRecordState } from './readRecordState.ts';
import { useRemovedCables } from './useRemovedCables.ts';

export function MuffeChecklistBlock(props: BlockProps) {
  const { work, writes, isBusy } = props;
  const { object, snapshot, stored, remaining } = work;
  const { t } = useTexts();
  const checks = listChecklist(object, snapshot, true);
  const removed = useRemovedCables(work);

  async function saveLength(save: CableLengthSave<PackageCableEnd>) {
    for (const request of lengthRequests(save)) await writes.queueFromDialog(request);
  }

  return (
    <>
      <section className="panel">
        <h2>{t('installationChecklist')}</h2>
        <FieldChecks {...props} checks={checks} />
        <MuffeCableLengthBar
          rows={listLengthRows(work, [...remaining.cables, ...removed])}
          drums={stored.cableDrums ?? []}
          disabled={isBusy}
          onSave={saveLength}
        />
        <CassetteChoice {...props} />
      </section>
      {isHouseDistribution(object, snapshot) && <HouseDrops work={work} withDrops />}
    </>
  );
}

export function FieldMuffeDirections(props: BlockProps) {
  const { object, snapshot, stored } = props.work;
  const { t } = useTexts();
  if (isHouseDistribution(object, snapshot)) return <HouseDrops work={props.work} />;
  const checks = listDirections(object, snapshot, stored.cables);
  return (
    <>
      <section className="panel">
        <h2>{t('screenNav.muffeTiles.works')}</h2>
        <p className="soft">{t(checks.length === 0 ? 'ui339.empty' : 'offlineField.direction')}</p>
        <FieldChecks {...props} checks={checks} />
      </section>
      <CableMeters {...props} />
    </>
  );
}

function CassetteChoice({ work, writes, isBusy }: BlockProps) {
  const { object, snapshot } = work;
  return (
    <MuffeCassetteChoice
      chosen={readCassetteChoice(work)}
      disabled={isBusy}
      onChoose={(installedCassettes) =>
        void writes.queueFieldWrite({
          operationType: 'MUFFE_CASSETTES',
          objectId: object.id,
          objectType: 'Muffe',
          payload: { installedCassettes },
          baseVersion: snapshot.cassettesVersion ?? 0,
        })
      }
      state={<RecordBadge {...readRecordState(work, 'MUFFE_CASSETTES', object.id)} />}
    />
  );
}

function HouseDrops({
  work,
  withDrops = false,
}: {
  readonly work: ObjectWork;
  readonly withDrops?: boolean;
}) {
  const { object, snapshot, remaining } = work;
  const drops = object.houseDropDocumentation ?? snapshot.houseDropDocumentation;
  return (
    <HouseDropPanel
      note={snapshot.schacht?.note}
      drops={withDrops ? drops : undefined}
      cables={remaining.cables}
    />
  );
}

function listLengthRows(
  { object, cables: present }: ObjectWork,
  cables: readonly PackageCable[],
): CableLengthRow<PackageCableEnd>[] {
  return cables.map((cable) => {
    const { id, endpoints = [], rezizCount, cableDrumId, ends } = cable;
    const name = nameCableFromObject(cable, object.id, cables);
    return describeLengthRow({
      id,
      cableName: present.includes(cable) ? name : `${name} · ${translate('planningFlow.missingCable')}`,
      rezizCount: rezizCount ?? null,
      cableDrumId: cableDrumId ?? null,
      hasPendingOffline: ends.some(({ local }) => local),
      ends,
      endpoints: { A: endpoints[0], B: endpoints[1] },
      objectId: object.id,
    });
  });
}
