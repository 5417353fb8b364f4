/*
 * Reads, replaces and deletes the current user's dashboards, which the server keeps as one
 * document at a single address.
 */
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import type { DashboardsDocument } from './dashboards.ts';

const url = '/api/v1/iam/user/me/dashboards';

/** Returns the stored document unchecked; `parseDashboards` validates it. */
export const getDashboards = (signal?: AbortSignal) =>
  apiRequest<Answer<unknown>>({ url, method: 'GET', signal });

/**
 * Replaces the whole document, so `data` must include what did not change.
 */
export const saveDashboards = (data: DashboardsDocument) =>
  apiRequest<unknown>({ url, method: 'PUT', data });

export const deleteDashboards = () => apiRequest<unknown>({ url, method: 'DELETE' });
