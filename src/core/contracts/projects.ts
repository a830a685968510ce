import { z } from 'zod';
import { User, type UserRole } from './accounts.ts';
import { anyCode } from './answerFields.ts';
import { ProjectStatus } from './enumerations.ts';
import { lineText, listOf, note, pageOf, uuid, Version } from './fields.ts';
import { lazySchema } from './lazySchema.ts';

export const Project = lazySchema(() =>
  z.object({
    id: uuid,
    name: z.string(),
    locality: z.string(),
    description: z.string().nullable(),
    status: anyCode<ProjectStatus>(),
    updatedAt: z.string(),
    createdAt: z.string(),
    version: z.int(),
  }),
);
export type Project = z.infer<typeof Project>;

export const ProjectPage = lazySchema(() => pageOf(Project));
export type ProjectPage = z.infer<typeof ProjectPage>;

/** The progress of a project's cabinets. */
export const ProjectSummary = lazySchema(() =>
  z.strictObject({
    total: z.number(),
    completed: z.number(),
    withIssues: z.number(),
    /** In percent. */
    workProgress: z.number(),
  }),
);
export type ProjectSummary = z.infer<typeof ProjectSummary>;

/** A user who has access to a project, or could be given access. */
export const ProjectMember = lazySchema(() =>
  User.extend({ role: anyCode<UserRole>(), blocked: z.boolean() }),
);
export type ProjectMember = z.infer<typeof ProjectMember>;
export const ProjectMemberPage = lazySchema(() => listOf(ProjectMember));
export type ProjectMemberPage = z.infer<typeof ProjectMemberPage>;

/** An issue that the office has to check after the import of a project. */
export const ImportWarning = lazySchema(() =>
  z.object({
    code: z.string(),
    message: z.string(),
    /** The number of the cabinet that the warning is about, if any. */
    objectKey: z.string().nullish(),
    lineage: z.object({ sheet: z.string().nullish(), rowNumber: z.number().nullish() }).nullish(),
  }),
);
export type ImportWarning = z.infer<typeof ImportWarning>;

export const ProjectInput = lazySchema(() =>
  z.strictObject({
    name: lineText(1, 200),
    locality: lineText(0, 200).default(''),
    description: note.default(null),
    status: ProjectStatus.default('ACTIVE'),
  }),
);
export type ProjectInput = z.infer<typeof ProjectInput>;

export const ProjectUpdateInput = lazySchema(() => ProjectInput.extend({ version: Version }));
export type ProjectUpdateInput = z.infer<typeof ProjectUpdateInput>;

export const ProjectCreateInput = lazySchema(() =>
  ProjectInput.extend({
    description: note.transform((description) => description || null).default(null),
    /** Created once per form, so that sending the form again doesn't create a second project. */
    requestId: uuid.optional(),
  }),
);
export type ProjectCreateInput = z.infer<typeof ProjectCreateInput>;
