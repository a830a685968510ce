import { useId, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { Project, ProjectInput } from '../../core/contracts/projects.ts';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useValidatedForm } from '../../core/ui/useValidatedForm.ts';
import { RecordForm } from '../../editing/RecordForm.tsx';
import { type ProjectWrite, useProjectWrite } from '../../editing/useProjectWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  /** The one to change; without it the form creates one. */
  readonly project?: Project;
  readonly onSaved: (projectId: string) => void;
  readonly onCancel?: () => void;
}

export function ProjectForm({ project, onSaved, onCancel }: Props) {
  const { t } = useTexts();
  // What the form began with, however often the project is read meanwhile.
  const [version] = useState(project?.version);
  // The same for every attempt, so that one that only seemed to fail makes no second project.
  const [requestId] = useState(() => crypto.randomUUID());
  const write = useProjectWrite();
  const form = useValidatedForm(ProjectInput, {
    name: project?.name ?? '',
    locality: project?.locality ?? '',
    description: project?.description ?? '',
    status: project?.status ?? 'ACTIVE',
  });
  const forgetInput = useDirtyFlag(useId(), form.isEdited);
  const optional = project ? '' : ` · ${t('projectCreation.optional')}`;

  function save(input: ProjectInput) {
    const request: ProjectWrite = project
      ? { path: apiPath`/projects/${project.id}`, method: 'PATCH', body: { ...input, version } }
      : { path: apiPath`/projects`, method: 'POST', body: { ...input, requestId } };
    write.mutate(request, {
      onSuccess(answer) {
        forgetInput();
        onSaved(SavedProject.parse(answer).id);
      },
    });
  }

  return (
    <RecordForm
      write={write}
      isEdited={form.isEdited}
      isInvalid={form.problem !== undefined}
      onSubmit={form.submit(save)}
      onCancel={onCancel}
    >
      <label>
        {t('projectName')}
        <input {...form.bind('name')} required maxLength={200} autoComplete="off" />
      </label>
      <label>
        {t('locality')}
        {optional}
        <input {...form.bind('locality')} maxLength={200} />
      </label>
      <label>
        {t('description')}
        {optional}
        <textarea {...form.bind('description')} rows={3} maxLength={4000} />
      </label>
      {project ? (
        <label>
          {t('status')}
          <select {...form.bind('status')}>
            <option value="ACTIVE">{t('active')}</option>
            <option value="ARCHIVED">{t('archived')}</option>
          </select>
        </label>
      ) : (
        <p className="soft">{t('projectCreation.pdfLater')}</p>
      )}
    </RecordForm>
  );
}

/** All that is needed of the server's answer. */
const SavedProject = Project.pick({ id: true });
