/**
 * With these variables the assistant's framework would send everything that is read and said to a service for
 * developers. It looks at them as soon as it is loaded, so this comes before.
 */
for (const name of Object.keys(process.env))
  if (/^(?:LANGSMITH|LANGCHAIN)_/.test(name)) delete process.env[name]
