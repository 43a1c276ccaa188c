// Whoever imports this runs the sample edition with the local back end. So the tests pass whatever edition `.env` names,
// and reach no company's platform. Another edition can only come from the caller's environment.
process.env.CURRENT_ENV = 'local'
// An empty text stands for the sample's, and keeps `.env` from giving another.
for (const name of ['APP_NAME', 'COMPANY_ID', 'APPLICATION_ID', 'VERSION_CODE']) process.env[name] ??= ''
