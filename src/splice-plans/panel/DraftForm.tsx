import type { ApiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { SplicePlanUpdateInput } from '../../core/contracts/splicePlans.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useVersionedForm } from '../../editing/useVersionedForm.ts';
import { VersionedForm } from '../../editing/VersionedForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly path: ApiPath;
  readonly plan: Pick<SplicePlan, 'version' | 'note' | 'distributionConfirmed'>;
  readonly onSave: () => void;
}

/** What is written about a draft, and that all its tubes have been looked through. */
export function DraftForm({ path, plan, onSave }: Props) {
  const { t } = useTexts();
  const write = useRezizMutation();
  const form = useVersionedForm({
    values: { note: plan.note ?? '', distributionConfirmed: plan.distributionConfirmed },
    version: plan.version,
    contract: SplicePlanUpdateInput,
    write,
    send(body, then) {
      onSave();
      write.mutate(
        serverWrite<SplicePlanUpdateInput>('PATCH', path, { ...body, note: body.note || null }),
        then,
      );
    },
  });
  return (
    <section className="panel">
      <VersionedForm form={form} canSave={form.isEdited}>
        <label>
          {t('description')}
          <textarea maxLength={4000} {...form.text('note')} />
        </label>
        <label>
          <input {...form.check('distributionConfirmed')} />
          {t('reziz.distributionConfirmed')}
        </label>
      </VersionedForm>
    </section>
  );
}
